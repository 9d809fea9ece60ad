#pragma once

#include "platform/core/behaviour.h"

namespace platform {

class RectTransform;

/// Base of the behaviours of the user interface. Its object has a `RectTransform`.
class UIBehaviour : public EngineBehaviour {
 public:
  virtual bool IsActive() const { return IsActiveAndEnabled(); }
  virtual void OnRectTransformDimensionsChange() {}  // the size of its rectangle changed; inside the call that did it

  Ref<RectTransform> GetRectTransform() const;  // none on an object that keeps a plain transform
  FIELDS(EngineBehaviour)

 protected:
  Transform* MakeTransform() const override;
};

}  // namespace platform
