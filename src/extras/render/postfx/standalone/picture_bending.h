/*
 * Offers three distortions of the whole picture. The barrel lens prepares its own material and
 * draws in Render, while the two rotating effects share one OnRenderImage and differ only in
 * shader and starting radius.
 */
#pragma once

#include "render/postfx/standalone/blit_fx_base.h"

namespace game {

/// Distorts the picture like a wide-angle lens.
class BarrelLensFx : public BlitFxBase {
 public:
  float StrengthX = 0.05f, StrengthY = 0.05f;
  Ref<platform::Shader> Shader = FxShader("Barrel");
  FIELDS(BlitFxBase, StrengthX, StrengthY, Shader)
  Ref<platform::Material> Material;

  bool PrepareResources() override { return Prepare(false, {{Shader, Material}}); }

 private:
  void Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;
};

/// Rotates the picture around `Center`. The rotation decreases towards `Radius`.
class SwirlFx : public ShaderFxBase {
 public:
  // Has no default here because the constructor sets it: 0.3 for SwirlFx and 0.4 for WhirlFx, on
  // both axes.
  Vector2 Radius;
  float Angle = 50;  // degrees
  Vector2 Center = {0.5f, 0.5f};
  FIELDS(ShaderFxBase, Radius, Angle, Center)

  SwirlFx() : SwirlFx("Swirl", 0.3f) {}
  void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override {
    BlitFxUtil::RenderDistortion(GetMaterial(), source, destination, Angle, Center, Radius);
  }

 protected:
  // Lets a derived effect choose another shader and radius but keep the drawing code.
  SwirlFx(std::string_view shader, float radius) : ShaderFxBase(shader), Radius(radius, radius) {}
};
// Inherits the settings and OnRenderImage of SwirlFx unchanged.
class WhirlFx : public SwirlFx {
 public:
  WhirlFx() : SwirlFx("Whirl", 0.4f) {}
};

}  // namespace game
