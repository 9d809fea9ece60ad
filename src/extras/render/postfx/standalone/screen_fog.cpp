#include "extras/render/postfx/standalone/screen_fog.h"

#include "platform/graphics/render_settings.h"

namespace game {
namespace {

const bool hasShader = DefineFxShaders({{"ScreenFog", 3}});

/// Returns the vectors to the corners of the far plane as rows: top left, top right, bottom right, bottom left.
Matrix4x4 FrustumCorners(const Camera& camera) {
  const Transform& place = *camera.GetTransform();
  const float slope = std::tan(camera.FieldOfView / 2 * Mathf::Deg2Rad), far = camera.FarClipPlane;
  const Vector3 ahead = place.Forward() * far, up = place.Up() * (far * slope);
  const Vector3 right = place.Right() * (far * slope * camera.Aspect());
  return Matrix4x4(ahead - right + up, ahead + right + up, ahead + right - up, ahead - right - up).Transpose();
}

/// Returns the density divided by the root of ln 2 and by ln 2, for shaders that use powers of 2, then slope and offset
/// of linear fog.
Vector4 SceneFog() {
  const float density = *RenderSettings::FogDensity, end = *RenderSettings::FogEndDistance;
  const float length = *RenderSettings::FogMode == 1 ? end - *RenderSettings::FogStartDistance : 0;
  const float inverse = std::abs(length) > 0.0001f ? 1 / length : 0;
  return {density * 1.2011224f, density * 1.442695f, -inverse, end * inverse};
}

}  // namespace

void HeightFogFx::Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  if (!DistanceFog && !UsesHeight) return Graphics::Blit(source, destination);
  const Vector3 position = GetTransform()->Position();
  const float above = position.Y - Height;
  Material->SetMatrix("_FrustumCorners", FrustumCorners(*OwnCamera()));
  Material->SetVector("_CameraPosition", position);
  Material->SetVector("_Height", {Height, above, above <= 0 ? 1.0f : 0, Density()});
  Material->SetVector("_Distance", {-std::max(StartDistance, 0.0f), 0});
  Material->SetVector("_SceneFog", SceneFog());
  Material->SetVector("_Mode", {static_cast<float>(*RenderSettings::FogMode), RadialDistance ? 1.0f : 0});
  Material->SetMainTexture(source);

  // The z of a corner is the index of its row in the matrix.
  const DrawnShape quad{
      .Vertices = {{{0, 0, 3}, {0, 0}}, {{1, 0, 2}, {1, 0}}, {{1, 1, 1}, {1, 1}}, {{0, 1, 0}, {0, 1}}}};
  RenderTexture::SetActive(destination);
  Graphics::DrawShape(Material, !UsesHeight ? 1 : DistanceFog ? 0 : 2, quad);
}

void TintedHeightFogFx::Start() {
  PrepareResources();
  DensityScale = 1;
}

void TintedHeightFogFx::OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  if (!Supported || !Material) return Graphics::Blit(source, destination);
  Material->SetColor("_FogColor", FogColor);
  Material->SetFloat("_FogAmount", FogAmount);
  Material->SetInt("_FogSwitch", FogSwitch);
  Render(source, destination);
}

}  // namespace game
