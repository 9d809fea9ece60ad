#pragma once

#include "render/postfx/standalone/blit_fx_base.h"

namespace game {

/// Smooths edges with one of seven methods. The machine only has to support the shader of `Supersampling`.
class MultiAaFx : public BlitFxBase {
 public:
  enum : int { Fast, Tuned, Anisotropic, Plain, FromNormals, Supersampling, Directional, MethodCount };

  int Method = Tuned;
  bool ShowNormals = false;
  float OffsetScale = 0.2f, BlurRadius = 18;
  float EdgeThresholdMin = 0.05f, EdgeThreshold = 0.2f, EdgeSharpness = 4;
  bool SharpVariant = false;
  std::array<Ref<Shader>, MethodCount> Shaders = DefaultShaders();  // by method
  FIELDS(BlitFxBase, Method, ShowNormals, OffsetScale, BlurRadius, EdgeThresholdMin, EdgeThreshold, EdgeSharpness,
         SharpVariant, Shaders)

  bool PrepareResources() override;
  Ref<Material> CurrentMaterial() const;  // can be null

 private:
  static std::array<Ref<Shader>, MethodCount> DefaultShaders();
  void Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;

  std::array<Ref<Material>, MethodCount> materials;
};

/// Draws edges that are visible in depth, normals or brightness.
class EdgeOutlineFx : public BlitFxBase {
 public:
  int Mode = 3;  // index of the pass; 0 and 1 also use normals
  float DepthSensitivity = 1, NormalsSensitivity = 1;
  float LuminanceThreshold = 0.2f;
  float EdgeExponent = 1;
  float SampleDistance = 1;
  float EdgesOnly = 0;  // 0 draws the edges over the picture, 1 over the background colour
  Color EdgesOnlyBackground = Color::White;
  Ref<platform::Shader> Shader = FxShader("Outline");
  FIELDS(BlitFxBase, Mode, DepthSensitivity, NormalsSensitivity, LuminanceThreshold, EdgeExponent, SampleDistance,
         EdgesOnly, EdgesOnlyBackground, Shader)
  Ref<platform::Material> Material;

  bool PrepareResources() override;
  void Start() override { previousMode = Mode; }
  void OnEnable() override;

 private:
  void Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;
  void SetCameraFlags() const;

  int previousMode = 3;
};

}  // namespace game
