#pragma once

#include "render/postfx/stack/post_fx_effect.h"

namespace game {

/// Darkens creases that depth and normals show.
class OcclusionFx : public EffectWithModel<OcclusionFxModel, PostFxCommandBufferEffect> {
 public:
  enum Source : int { FromDepth, FromDepthNormals, FromGBuffer };  // also the index of the pass that reads it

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

}  // namespace game
