/*
 * Effects that change the look of a picture by sending it through one material. OverlayFx prepares
 * its own material, while the others get theirs from ShaderFxBase by shader name and hand the
 * drawing to BlitFxUtil.
 */
#pragma once

#include "render/postfx/standalone/blit_fx_base.h"

namespace game {

/// Lays a texture over the picture.
class OverlayFx : public BlitFxBase {
 public:
  int BlendPass = 3;
  float Intensity = 1;
  Ref<Texture> OverlayTexture;
  Ref<platform::Shader> Shader = FxShader("Overlay");
  FIELDS(BlitFxBase, BlendPass, Intensity, OverlayTexture, Shader)
  Ref<platform::Material> Material;

  // The render step relies on the material that is filled in here; no depth texture is requested.
  bool PrepareResources() override { return Prepare(false, {{Shader, Material}}); }

 private:
  void Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;
};

/// Takes the picture through its shader, which needs no values.
class PlainMaterialFx : public ShaderFxBase {
 public:
  PlainMaterialFx() : ShaderFxBase("Sepia") {}
  void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override {
    BlitFxUtil::BlitWithMaterial(GetMaterial(), source, destination);
  }
};

/// Twists the picture around a point.
class SwirlFx : public ShaderFxBase {
 public:
  Vector2 Radius;
  float Angle = 50;  // degrees
  Vector2 Center = {0.5f, 0.5f};
  FIELDS(ShaderFxBase, Radius, Angle, Center)

  SwirlFx() : SwirlFx("Swirl", 0.3f) {}
  void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override {
    BlitFxUtil::RenderDistortion(GetMaterial(), source, destination, Angle, Center, Radius);
  }

 protected:
  // Lets a derived class choose the shader and the default radius, which is the same on both axes.
  SwirlFx(std::string_view shader, float radius) : ShaderFxBase(shader), Radius(radius, radius) {}
};
// Inherits the drawing and the fields of SwirlFx and changes only the shader and the default
// radius.
class WhirlFx : public SwirlFx {
 public:
  WhirlFx() : SwirlFx("Whirl", 0.4f) {}
};

}  // namespace game
