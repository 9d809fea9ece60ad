#pragma once

#include "platform/core/behaviour.h"

namespace platform {

class RectTransform;

/// Base class for behaviours of the user interface. Their object has a `RectTransform`.
class UIBehaviour : public EngineBehaviour {
 public:
  virtual bool IsActive() const { return IsActiveAndEnabled(); }
  virtual void OnRectTransformDimensionsChange() {}  // called at once when the size of the object's rectangle changes

  Ref<RectTransform> GetRectTransform() const;  // null if the object has a plain Transform
  FIELDS(EngineBehaviour)

 protected:
  Transform* MakeTransform() const override;
};

}  // namespace platform
