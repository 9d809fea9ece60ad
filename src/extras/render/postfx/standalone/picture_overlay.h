/*
 * Holds the settings for laying a texture over the picture, and the material that carries them to
 * the shader.
 */
#pragma once

#include "render/postfx/standalone/blit_fx_base.h"

namespace game {

/// Draws a texture over the picture.
class OverlayFx : public BlitFxBase {
 public:
  // Goes to Blit as the index of the pass, so it must stay from 0 to 4.
  int BlendPass = 3;
  float Intensity = 1;
  Ref<Texture> OverlayTexture;
  Ref<platform::Shader> Shader = FxShader("Overlay");
  FIELDS(BlitFxBase, BlendPass, Intensity, OverlayTexture, Shader)
  Ref<platform::Material> Material;

  bool PrepareResources() override { return Prepare(false, {{Shader, Material}}); }

 private:
  void Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;
};

}  // namespace game
