#pragma once

#include "extras/services/scene/behaviour_group.h"
#include "framework/component.h"
#include "platform/graphics/camera.h"

namespace game {

/// Behaviours that are enabled at only one quality level.
class QualityGroup : public BehaviourGroup {
 public:
  std::string QualityName;  // in lower case
  int DepthTextureMode = DepthTexture::None;
  FIELDS(BehaviourGroup, QualityName, DepthTextureMode)
};

/// On a camera's object: enables the group of the current quality level.
class QualityGroupSet : public Behaviour, public IComponent {
 public:
  Ref<platform::Camera> Camera;
  std::vector<Ref<QualityGroup>> Groups;
  FIELDS(Behaviour, Camera, Groups)

  void Apply();  // selects the current quality level
};

}  // namespace game
