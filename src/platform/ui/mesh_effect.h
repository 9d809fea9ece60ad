#pragma once

#include "platform/ui/ui_behaviour.h"

namespace platform {

class VertexHelper;

/// Changes the mesh of the graphic on its object, after the graphic has built it; several in component order.
class BaseMeshEffect : public UIBehaviour {
 public:
  FIELDS(UIBehaviour)
  virtual void ModifyMesh(VertexHelper& mesh) = 0;

  void OnEnable() override;
  void OnDisable() override;
  void OnDidApplyAnimationProperties() override;
};

}  // namespace platform
