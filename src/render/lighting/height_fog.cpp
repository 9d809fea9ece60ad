/*
 * Draws fog over the camera's finished image. Each frame the vectors to the far plane's corners,
 * the camera's position and the values of the look go to a material, made on first use, through
 * which the image is copied. A ScreenGrade on the same object gets a simpler form of the fog,
 * which is cleared again on disabling.
 */
#include "render/lighting/height_fog.h"

#include "platform/graphics/screen_grade.h"

namespace game {
namespace {

const bool hasShader = DefineFxShaders({{"HeightFog"}});
const PropertyId RaysId = "_FrustumRays", PositionId = "_CameraPosition", ColorId = "_FogColor";
const PropertyId SettingsId = "_FogSettings", ValueAId = "_FogA", ValueBId = "_FogB", ValueCId = "_FogC",
                 CapId = "_FogCap";

}  // namespace

void HeightFog::OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  // The image is still copied when the shader can't be used, as the destination would otherwise
  // not be filled.
  if (!Shader || !Shader->IsSupported) return Graphics::Blit(source, destination);
  if (!Material) Material = FxGraphicsUtil::NewMaterial(Shader, FxHideFlags::Hidden);
  Material->SetMatrix(RaysId, FrustumRays());
  Material->SetVector(PositionId, GetTransform()->Position());
  Material->SetColor(ColorId, Look.FogColor);
  Material->SetVector(SettingsId, {Look.FogX, Look.FogY, Look.FogZ, FogW});
  Material->SetFloat(ValueAId, Look.FogValueA);
  Material->SetFloat(ValueBId, Look.FogValueB);
  // Keeps the fog from becoming fully opaque: a cap of 1 becomes 0.99, while 0.7 stays as it is.
  Material->SetFloat(CapId, std::min(Look.FogCap, 0.99f));
  Material->SetFloat(ValueCId, Look.FogValueC);
  Graphics::Blit(source, destination, Material);
  // The rasteriser draws the fog by distance only.
  if (const Ref<ScreenGrade> grade = GetComponent<ScreenGrade>())
    grade->Fog = {.Color = Look.FogColor,
                  .Start = Look.FogValueA,
                  .Density = Look.FogY,
                  .HighestOpacity = std::min(Look.FogCap, 0.99f)};
}

void HeightFog::OnDisable() {
  FxGraphicsUtil::DestroyLater(Material);
  if (const Ref<ScreenGrade> grade = GetComponent<ScreenGrade>()) grade->Fog = {};
}

/// Returns the vectors to the corners of the far plane as rows: bottom left, bottom right, top left, top right.
Matrix4x4 HeightFog::FrustumRays() const {
  const Camera& camera = *GetComponent<Camera>();
  const auto corners = camera.CalculateFrustumCorners({0, 0, 1, 1}, camera.FarClipPlane);
  Matrix4x4 rays;
  // The corners come as bottom left, top left, top right, bottom right, hence the order 0, 3, 1,
  // 2. TransformVector leaves out the camera's position, which the shader gets separately.
  for (int row = 0; int corner : {0, 3, 1, 2}) rays.SetRow(row++, GetTransform()->TransformVector(corners[corner]));
  return rays;
}

}  // namespace game
