/*
 * Declares the reflection effect, which needs a G-buffer and camera depth, and records its work
 * into a command buffer that runs after the final pass.
 */
#pragma once

#include "render/postfx/stack/post_fx_effect.h"

namespace game {

/// Lets glossy surfaces reflect what is on the screen.
class ReflectionFx : public EffectWithModel<ReflectionFxModel, PostFxCommandBufferEffect> {
 public:
  bool Active() const override { return PostFxEffect::Active() && Context().IsGBufferAvailable(); }
  int CameraFlags() const override { return DepthTexture::Depth; }
  platform::CameraEvent CameraEvent() const override { return CameraEvent::AfterFinalPass; }
  std::string BufferName() const override { return "Reflections"; }
  void OnEnable() override;
  void Populate(CommandBuffer& buffer) override;

 private:
  // Sets both the number of blur textures and the bounds of the loops over them.
  static constexpr int BlurLevels = 5;
  static constexpr bool Switch0 = false, Switch1 = true, Switch2 = false, Switch3 = true;  // options of the shader

  void SetSettings(Material& material) const;
  void SetView(Material& material, FxSize traced) const;
  void BlurLevelByLevel(CommandBuffer& buffer, const Ref<Material>& material, FxSize traced,
                        RenderTextureFormat format) const;

  // Filled by OnEnable; the index is the blur level, and 0 is the largest.
  std::vector<PropertyId> blurLevelIds;
};

}  // namespace game
