#pragma once

#include "framework/component.h"
#include "platform/graphics/camera.h"
#include "services/scene/behaviour_group.h"

namespace game {

/// What runs at one quality level only.
class QualityGroup : public BehaviourGroup {
 public:
  std::string QualityName;  // in small letters
  int DepthTextureMode = DepthTexture::None;
  FIELDS(BehaviourGroup, QualityName, DepthTextureMode)
};

/// On a camera's object.
class QualityGroupSet : public Behaviour, public IComponent {
 public:
  Ref<platform::Camera> Camera;
  std::vector<Ref<QualityGroup>> Groups;
  FIELDS(Behaviour, Camera, Groups)

  void Apply();  // for the present quality level
};

}  // namespace game
