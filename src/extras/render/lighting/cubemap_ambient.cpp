#include "extras/render/lighting/cubemap_ambient.h"

namespace game {
namespace {

const bool hasShader = DefineFxShaders({{CubemapAmbientBaker::ShaderName}});

struct FaceBasis {
  Vector3 U, V, N;  // N points inwards; U and V span the face
};
constexpr FaceBasis faces[] = {{{0, 0, -1}, {0, -1, 0}, {-1, 0, 0}}, {{0, 0, 1}, {0, -1, 0}, {1, 0, 0}},
                               {{1, 0, 0}, {0, 0, 1}, {0, -1, 0}},   {{1, 0, 0}, {0, 0, -1}, {0, 1, 0}},
                               {{1, 0, 0}, {0, -1, 0}, {0, 0, -1}},  {{-1, 0, 0}, {0, -1, 0}, {0, 0, 1}}};

Vector3 Decoded(const Color& pixel) {
  const Vector3 light = Vector3(pixel.R, pixel.G, pixel.B) * pixel.A * 8;
  if (!FxGraphicsUtil::IsLinearColorSpace()) return light;
  return {Mathf::GammaToLinear(light.X), Mathf::GammaToLinear(light.Y), Mathf::GammaToLinear(light.Z)};
}

/// Adds a light to the probe. The coefficients belong to 1, y, z, x, xy, yz, 3z² - 1, xz, x² - y² of a surface's
/// normal. Their factors are those of the clamped cosine in three bands. The factor 16/17 gives a surface that faces
/// the light exactly the light's colour.
void AddDirectionalLight(AmbientProbeValues& probe, const Vector3& direction, const Vector3& color) {
  const auto [x, y, z] = -direction;  // normal of a surface that faces the light
  const float basis[] = {
      4, 8 * y, 8 * z, 8 * x, 15 * x * y, 15 * y * z, 1.25f * (3 * z * z - 1), 15 * x * z, 3.75f * (x * x - y * y)};
  for (int i = 0; float channel : {color.X, color.Y, color.Z}) {
    for (float value : basis) probe[i++] += channel * value / 17;
  }
}

}  // namespace

AmbientProbeValues CubemapAmbientBaker::ComputeAmbientProbe(const Cubemap& cubemap, int mip) {
  const int size = (FxSize{cubemap.Width(), cubemap.Width()} >> mip).AtLeastOne().Width;
  auto centre = [size](int texel) { return (2 * texel + 1.0f) / size - 1; };
  AmbientProbeValues probe{};
  float total = 0;
  for (int face = 0; face < std::ssize(faces); ++face) {
    const auto& [across, down, inwards] = faces[face];
    for (int texel = 0; const Color& pixel : cubemap.GetPixels(face, mip)) {
      const float u = centre(texel % size), v = centre(texel / size);
      const float squared = 1 + u * u + v * v, solidAngle = 4 / (squared * std::sqrt(squared));
      AddDirectionalLight(probe, -(u * across - v * down - inwards).Normalized(), Decoded(pixel) * solidAngle);
      total += solidAngle;
      ++texel;
    }
  }
  for (float& value : probe) value *= 4 / total;
  return probe;
}

Ref<Material> CubemapAmbientBaker::GetMaterial() {
  if (material) return material;
  Ref<Shader> shader = FxShader(ShaderName);
  if (!shader) {
    Debug::LogError("Missing shader " + FxShaderName(ShaderName), this);
    return {};
  }
  material = New<Material>(shader);
  material->SetName("Cubemap filter");
  return material;
}

}  // namespace game
