#pragma once

#include "platform/graphics/camera_listener.h"
#include "render/postfx/fx_graphics.h"

namespace game {

/// What the shader of the height fog is given.
struct HeightFogLook {
  Color FogColor = Color::Gray;
  float FogX = 8, FogY = 0.002f, FogZ = 0;
  float FogValueA = 10, FogValueB = 0;
  float FogCap = 0.7f;  // the most that it hides
  float FogValueC = 1;
  RECORD(FogColor, FogX, FogY, FogZ, FogValueA, FogValueB, FogCap, FogValueC)
};

/// On a camera, in place of the engine's fog: fog by the place of each pixel in the world.
class HeightFog : public Behaviour, public ImageEffect {
 public:
  Ref<platform::Shader> Shader;
  HeightFogLook Look;
  float FogW = 0.97f;
  FIELDS(Behaviour, Shader, Look, FogW)
  Ref<platform::Material> Material;

  static Ref<platform::Shader> StandardShader() { return FxShader("HeightFog"); }

  void OnEnable() override { GetComponent<Camera>()->DepthTextureMode |= DepthTexture::Depth; }
  void OnDisable() override { FxGraphicsUtil::DestroyLater(Material); }
  void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;

 private:
  Matrix4x4 FrustumRays() const;
};

}  // namespace game
