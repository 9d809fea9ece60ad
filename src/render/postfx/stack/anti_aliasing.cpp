/*
 * Smooths edges either over time, by blending slightly shifted frames, or in a single pass over
 * the finished picture. For the temporal way, SetProjectionMatrix shifts the camera before the
 * scene is drawn, and Render then blends the picture with the history and keeps a new history for
 * the next frame. The two steps share the material and the settings, while sampleIndex moves the
 * shift on from frame to frame. The edge pass keeps nothing between frames and takes its numbers
 * from the preset tables.
 */
#include "render/postfx/stack/anti_aliasing.h"

#include "platform/machine/system_info.h"

namespace game {
namespace {

const bool hasShaders = DefineFxShaders({{"TemporalAa", 3}, {"TemporalPrepass"}, {EdgeAaFx::ShaderName}});

namespace TemporalAaFxIds {
const PropertyId Jitter = "_Jitter", Sharpen = "_Sharpen", FinalBlend = "_FinalBlend", History = "_History";
}
namespace EdgeAaFxIds {
const PropertyId Quality = "_QualitySettings", Console = "_ConsoleSettings";
}

/// Subpixel removal, edge threshold, minimum edge threshold.
constexpr std::array<Vector3, 5> EdgeAaQualityPresets{{{0, 0.333f, 0.0833f},
                                                       {0.25f, 0.25f, 0.0833f},
                                                       {0.75f, 0.166f, 0.0833f},
                                                       {1, 0.125f, 0.0625f},
                                                       {1, 0.063f, 0.0312f}}};
/// Subpixel spread, sharpness, edge threshold, minimum edge threshold.
constexpr std::array<Vector4, 5> EdgeAaConsolePresets{{{0.33f, 8, 0.25f, 0.06f},
                                                       {0.33f, 8, 0.125f, 0.06f},
                                                       {0.5f, 8, 0.125f, 0.05f},
                                                       {0.5f, 4, 0.125f, 0.04f},
                                                       {0.5f, 2, 0.125f, 0.04f}}};

/// Mirrors the digits of a number at the decimal point (Halton sequence).
float RadicalInverse(int index, int base) {
  // Takes the lowest digit first and gives it the highest place after the point. For example, 6 in
  // base 2 is 110, which becomes 0.011, or 0.25 + 0.125 = 0.375. Index 0 gives 0.
  float result = 0, digitValue = 1 / static_cast<float>(base);
  for (; index > 0; index /= base) {
    result += static_cast<float>(index % base) * digitValue;
    digitValue /= static_cast<float>(base);
  }
  return result;
}

// Perspective projection for a view that need not be centred. The limits are measured on the near
// plane; M02 and M12 are 0 if they are symmetric, and the jitter shows up there.
Matrix4x4 Frustum(Vector2 low, Vector2 high, float near, float far) {
  Matrix4x4 matrix;
  matrix.M00 = 2 * near / (high.X - low.X);
  matrix.M02 = (high.X + low.X) / (high.X - low.X);
  matrix.M11 = 2 * near / (high.Y - low.Y);
  matrix.M12 = (high.Y + low.Y) / (high.Y - low.Y);
  matrix.M22 = -(far + near) / (far - near);
  matrix.M23 = -(2 * far * near) / (far - near);
  matrix.M32 = -1;
  return matrix;
}

TemporaryTexture PictureLike(const Ref<RenderTexture>& picture, const char* name) {
  TemporaryTexture texture(FxSize::Of(picture), picture->Format());
  texture->SetName(name);
  return texture;
}

}  // namespace

// Two render targets are required because Render writes the picture and the new history in one
// draw.
bool TemporalAaFx::Active() const {
  return PostFxEffect::Active() && Settings().Method == AntiAliasFxSettings::Temporal &&
         *SystemInfo::SupportsMotionVectors && *SystemInfo::SupportedRenderTargetCount >= 2;
}

void TemporalAaFx::OnDisable() {
  history = {};
  sampleIndex = 0;
  ResetHistory();
}

// Repeats after eight frames. The first offset is (0, 0) and the second (1/2, 1/3); bases 2 and 3
// keep the two axes from moving in step.
Vector2 TemporalAaFx::NextJitter() {
  constexpr int samples = 8;
  const Vector2 jitter(RadicalInverse(sampleIndex, 2), RadicalInverse(sampleIndex, 3));
  sampleIndex = (sampleIndex + 1) % samples;
  return jitter;
}

void TemporalAaFx::SetProjectionMatrix(const std::function<Matrix4x4(Vector2)>& jitteredProjection) {
  Camera& camera = *Context().Camera;
  const Vector2 jitter = NextJitter() * Settings().JitterSpread;
  // Has to come before the next line, which overwrites the projection that is read here.
  camera.SetNonJitteredProjectionMatrix(camera.ProjectionMatrix());
  camera.SetProjectionMatrix(jitteredProjection ? jitteredProjection(jitter) : Jittered(jitter));
  camera.UseJitteredForTransparents = false;
  // Converts pixels to a share of the picture: 0.375 pixels at a width of 1920 is about 0.0002.
  lastJitter = jitter / Context().Size().AsVector();
  Context().MaterialOf("TemporalAa")->SetVector(TemporalAaFxIds::Jitter, Vector3(lastJitter));
}

Matrix4x4 TemporalAaFx::Jittered(Vector2 pixels) const {
  const Camera& camera = *Context().Camera;
  const float near = camera.NearClipPlane, far = camera.FarClipPlane;
  // Half the height of the view, for perspective at distance 1. Dividing by 360 halves the angle
  // while converting it to radians: 60 degrees gives tan(30 degrees), about 0.577.
  const float up = camera.Orthographic ? camera.OrthographicSize : std::tan(camera.FieldOfView * Mathf::Pi / 360);
  const Vector2 extent(up * camera.Aspect(), up);
  // The view spans twice the extent, so one pixel is the extent divided by half the size. With
  // 0.577 and 1080 rows that is about 0.00107.
  const Vector2 offset = pixels * extent / (0.5f * Context().Size().AsVector());
  const Vector2 low = offset - extent, high = offset + extent;
  if (camera.Orthographic) return Matrix4x4::Ortho(low.X, high.X, low.Y, high.Y, near, far);
  // The limits hold for distance 1 and are scaled to the near plane. The orthographic view above
  // is equally large at each distance and needs no scaling.
  return Frustum(low * near, high * near, near, far);
}

void TemporalAaFx::Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  namespace Ids = TemporalAaFxIds;
  Ref<Material> material = Context().PlainMaterial("TemporalAa");
  const TemporaryTexture work = PictureLike(source, "Frame");
  Graphics::Blit(source, work, Context().MaterialOf("TemporalPrepass"), 0);
  // Without a usable history of the same size, the current frame becomes the history, so that
  // nothing outdated is blended in.
  if (resetsHistory || !history || FxSize::Of(history) != FxSize::Of(work)) {
    history = PictureLike(work, "History");
    Graphics::Blit(work, history, material, 2);
  }
  material->SetVector(Ids::Sharpen, {Settings().Sharpness, 0});
  material->SetVector(Ids::FinalBlend, {Settings().StillBlend, Settings().MovingBlend, 6000});
  material->SetMainTexture(work);
  material->SetTexture(Ids::History, history);

  // The draw reads the old history, so the new one needs a texture of its own.
  TemporaryTexture next = PictureLike(work, "History");
  Graphics::SetRenderTarget({destination->ColorBuffer(), next->ColorBuffer()}, source->DepthBuffer());
  FxGraphicsUtil::DrawFullScreen(material, Context().Camera->Orthographic ? 1 : 0);
  // The old history may be replaced only now, after the draw that reads it.
  history = std::move(next);
  resetsHistory = false;
}

void EdgeAaFx::Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) const {
  Ref<Material> material = Context().MaterialOf(ShaderName);
  // Both tables are read with the same preset. The default 2 takes the third row, which here is
  // 0.75, 0.166 and 0.0833.
  material->SetVector(EdgeAaFxIds::Quality, At(EdgeAaQualityPresets, Settings().EdgePreset));
  material->SetVector(EdgeAaFxIds::Console, At(EdgeAaConsolePresets, Settings().EdgePreset));
  Graphics::Blit(source, destination, material, 0);
}

}  // namespace game
