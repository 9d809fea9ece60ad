/*
 * Enables the behaviour groups that match the current quality level and disables the others. This
 * happens when the camera's component is added; a later change of level takes effect only when
 * Apply is called again.
 */
#include "extras/battle/camera/camera_quality.h"

#include "framework/system.h"
#include "platform/machine/quality.h"

namespace game {

REGISTER(BehaviourGroup);
REGISTER(QualityGroup);
REGISTER(QualityGroupSet);

void QualityGroupSet::Apply() {
  // Group names are in lower case, so the level's name is converted before the comparison.
  std::string level = ToLower(At(QualitySettings::Names(), QualitySettings::GetQualityLevel()));
  // Disables groups before it enables others, because a behaviour can be in several groups.
  for (const Ref<QualityGroup>& group : Groups) {
    if (group->QualityName != level) group->SetEnabled(false);
  }
  for (const Ref<QualityGroup>& group : Groups) {
    if (group->QualityName != level) continue;
    group->SetEnabled(true);
    // If several groups match, the last one in the list decides the mode.
    Camera->DepthTextureMode = group->DepthTextureMode;
  }
}

namespace {

class QualityGroupSystem : public EntityLookup {
 public:
  struct CameraNode : Node {
    Has<QualityGroupSet> Groups;
  };
  QualityGroupSystem() { On<&QualityGroupSystem::OnCameraAdded>(); }

  void OnCameraAdded(ComponentAddedEvent&, CameraNode& camera) {
    // Set before Apply, so that this mode remains if no group matches.
    camera.Groups->Camera->DepthTextureMode = DepthTexture::Depth;
    camera.Groups->Apply();
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, QualityGroupSystem);

}  // namespace game
