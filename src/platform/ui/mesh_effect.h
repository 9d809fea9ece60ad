#pragma once

#include "platform/ui/ui_behaviour.h"

namespace platform {

class VertexHelper;

/// Changes the mesh of the graphic on the same object after the graphic has built the mesh. Several effects run in the
/// order of the components.
class BaseMeshEffect : public UIBehaviour {
 public:
  FIELDS(UIBehaviour)
  virtual void ModifyMesh(VertexHelper& mesh) = 0;

  void OnEnable() override;
  void OnDisable() override;
  void OnDidApplyAnimationProperties() override;
};

}  // namespace platform
