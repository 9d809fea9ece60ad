#pragma once

#include "platform/graphics/camera_listener.h"
#include "render/postfx/fx_graphics.h"

namespace game {

/// The parameters of the shader for height fog.
struct HeightFogLook {
  Color FogColor = Color::Gray;
  float FogX = 8, FogY = 0.002f, FogZ = 0;  // FogY is the density per metre
  float FogValueA = 10, FogValueB = 0;      // FogValueA is the distance at which the fog starts
  float FogCap = 0.7f;                      // highest opacity
  float FogValueC = 1;
  RECORD(FogColor, FogX, FogY, FogZ, FogValueA, FogValueB, FogCap, FogValueC)
};

/// On a camera: replaces the engine's fog with one that depends on the world position of each pixel.
class HeightFog : public Behaviour, public ImageEffect {
 public:
  Ref<platform::Shader> Shader;
  HeightFogLook Look;
  float FogW = 0.97f;
  FIELDS(Behaviour, Shader, Look, FogW)
  Ref<platform::Material> Material;

  static Ref<platform::Shader> StandardShader() { return FxShader("HeightFog"); }

  void OnEnable() override { GetComponent<Camera>()->DepthTextureMode |= DepthTexture::Depth; }
  void OnDisable() override;
  void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;

 private:
  Matrix4x4 FrustumRays() const;
};

}  // namespace game
