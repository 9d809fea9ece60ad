#pragma once

#include "framework/framework.h"

namespace platform {
class Material;
class RenderTexture;
class VideoClip;
}  // namespace platform

namespace game {

/// Shows a video on a material, in a loop and without sound.
class LoopingVideoPanel : public Behaviour {
 public:
  Ref<Material> TargetMaterial;
  Ref<VideoClip> Clip;
  FIELDS(Behaviour, TargetMaterial, Clip)

  Ref<RenderTexture> Texture;
  void Start() override;
  void OnDestroy() override;
};

}  // namespace game
