/*
 * Declares occlusion, reflections and fog as command buffer effects that differ in when they run
 * and what they need. For each, Active decides whether it takes part, CameraFlags names the
 * textures the camera must provide, CameraEvent places it in the frame, and Populate records its
 * commands. Occlusion picks its source, flags and event from the camera's path and the settings,
 * while the other two demand the G-buffer and have fixed events.
 */
#pragma once

#include "render/postfx/stack/post_fx_effect.h"

namespace game {

/// Darkens creases, as far as depth and normals show them.
class OcclusionFx : public EffectWithModel<OcclusionFxModel, PostFxCommandBufferEffect> {
 public:
  enum Source : int { FromDepth, FromDepthNormals, FromGBuffer };  // also the pass that reads it

  // A strength of zero or less switches the effect off, so no textures are opened for an invisible
  // result.
  bool Active() const override { return PostFxEffect::Active() && Settings().Strength > 0; }
  int CameraFlags() const override;
  platform::CameraEvent CameraEvent() const override;
  std::string BufferName() const override { return "Occlusion"; }
  void Populate(CommandBuffer& buffer) override;

  Source OcclusionSource() const;
  bool AmbientOnlyUsable() const;

 private:
  void Estimate(CommandBuffer& buffer, const Ref<Material>& material) const;
  void Apply(CommandBuffer& buffer, const Ref<Material>& material) const;
};

/// Lets glossy surfaces mirror what is on the screen.
class ReflectionFx : public EffectWithModel<ReflectionFxModel, PostFxCommandBufferEffect> {
 public:
  // There is no fallback for forward rendering: without the G-buffer the effect stays off.
  bool Active() const override { return PostFxEffect::Active() && Context().IsGBufferAvailable(); }
  int CameraFlags() const override { return DepthTexture::Depth; }
  platform::CameraEvent CameraEvent() const override { return CameraEvent::AfterFinalPass; }
  std::string BufferName() const override { return "Reflections"; }
  void OnEnable() override;
  void Populate(CommandBuffer& buffer) override;

 private:
  // Sets the number of IDs made in OnEnable as well as the textures opened and blurred in
  // Populate.
  static constexpr int BlurLevels = 5;
  static constexpr bool Switch0 = false, Switch1 = true, Switch2 = false, Switch3 = true;  // of the shader

  void SetSettings(Material& material) const;
  void SetView(Material& material, FxSize traced) const;
  void BlurLevelByLevel(CommandBuffer& buffer, const Ref<Material>& material, FxSize traced,
                        RenderTextureFormat format) const;

  // Empty until OnEnable runs; Populate indexes it up to BlurLevels - 1.
  std::vector<PropertyId> blurLevelIds;
};

/// The scene's fog, which deferred shading leaves out.
class FogFx : public EffectWithModel<FogFxModel, PostFxCommandBufferEffect> {
 public:
  bool Active() const override;
  int CameraFlags() const override { return DepthTexture::Depth; }
  platform::CameraEvent CameraEvent() const override { return CameraEvent::BeforeImageEffectsOpaque; }
  std::string BufferName() const override { return "Fog"; }
  void Populate(CommandBuffer& buffer) override;
};

}  // namespace game
