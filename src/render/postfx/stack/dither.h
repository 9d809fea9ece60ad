/*
 * Declares the dither effect, which loads its noise textures on first use and cycles through them.
 */
#pragma once

#include "render/postfx/stack/post_fx_effect.h"

namespace game {

/// Hides visible steps between similar colours with noise.
class DitherFx : public EffectWithModel<DitherFxModel, PostFxCompositeEffect> {
 public:
  static constexpr int NoiseCount = 64;
  static std::string NoisePath(int index) { return "Effects/Noise" + std::to_string(index); }

  void Prepare(Material& material) override;
  void OnDisable() override { noiseTextures.clear(); }

 private:
  void LoadNoiseTextures();
  std::vector<Ref<Texture2D>> noiseTextures;
  // Stays within 0 to NoiseCount - 1; Prepare advances it before reading.
  int noiseIndex = 0;
};

}  // namespace game
