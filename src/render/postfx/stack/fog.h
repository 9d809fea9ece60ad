#pragma once

#include "render/postfx/stack/post_fx_effect.h"

namespace game {

/// Draws the scene's fog, which deferred shading omits.
class FogFx : public EffectWithModel<FogFxModel, PostFxCommandBufferEffect> {
 public:
  bool Active() const override;
  int CameraFlags() const override { return DepthTexture::Depth; }
  platform::CameraEvent CameraEvent() const override { return CameraEvent::BeforeImageEffectsOpaque; }
  std::string BufferName() const override { return "Fog"; }
  void Populate(CommandBuffer& buffer) override;
};

}  // namespace game
