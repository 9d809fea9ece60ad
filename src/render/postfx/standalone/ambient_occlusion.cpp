/*
 * Implements four camera effects that darken or shade the picture from depth, and in some cases
 * normals. Three of them estimate a term in a temporary texture, can smooth it, and combine it
 * with the source in a last pass. DepthCreaseFx instead hands its last pass the depth and a
 * blurred copy of it. Settings travel to the shaders through material properties, so these must be
 * set before the draw that reads them.
 */
#include "render/postfx/standalone/ambient_occlusion.h"

namespace game {
namespace {

using Format = RenderTextureFormat;

// LegacyOcclusionFx::Start compares the material's pass count with this, so it must change
// together with the shader.
constexpr int LegacyOcclusionPasses = 5;
const bool hasShaders = DefineFxShaders({{"Obscurance", 5},
                                         {"LegacyOcclusion", LegacyOcclusionPasses},
                                         {"DepthFetch"},
                                         {"Crease"},
                                         {"DepthNormalsShading", 7}});

/// Creates a square texture with one rank for each pixel. Stores the ranks in the alpha, as shares of their number.
Ref<Texture2D> MakePattern(int side, std::initializer_list<int> ranks) {
  // The list needs side * side ranks. Dividing by that number keeps the shares below 1: in a 3 by
  // 3 pattern, rank 8 becomes 8 / 9, about 0.89.
  std::vector<Color> pixels;
  for (int rank : ranks) pixels.push_back({0, 0, 0, static_cast<float>(rank) / static_cast<float>(side * side)});
  Ref<Texture2D> pattern = New<Texture2D>(side, side, TextureFormat::Alpha8, false);
  // Point filtering keeps neighbouring ranks from being mixed into values that are not in the
  // pattern.
  pattern->FilterMode = FilterMode::Point;
  pattern->SetPixels(pixels);
  pattern->Apply();
  pattern->HideFlags = FxHideFlags::Hidden;
  return pattern;
}

}  // namespace

void ObscuranceFx::Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  const Matrix4x4 projection = OwnCamera()->ProjectionMatrix();
  Material->SetVector("_ProjectionInfo", FxGraphicsUtil::ProjectionInfo(projection, FxSize::OfScreen()));
  Material->SetMatrix("_InverseProjection", projection.Inverse());
  Material->SetTexture("_Random", RandomTexture);
  Material->SetFloat("_Radius", Radius);
  Material->SetFloat("_RadiusSquared", Radius * Radius);
  Material->SetFloat("_Intensity", Intensity);
  Material->SetFloat("_BlurFilterDistance", BlurFilterDistance);

  const FxSize size = FxSize::Of(source);
  // Each step of Downsample halves the size: 2 turns 1920 by 1080 into 480 by 270.
  auto obscurance = TemporaryTexture::Drawn(source, size >> Downsample, Format::Default, Material, 0);
  // A reduced estimate is brought back to full size before the blur, so the blur offsets refer to
  // full-size pixels.
  if (Downsample > 0) obscurance = TemporaryTexture::Drawn(obscurance, size, Format::Default, Material, 4);
  for (int i = 0; i < BlurIterations; ++i) {
    BlurAlong({1, 0}, obscurance, Material, 1);
    BlurAlong({0, 1}, obscurance, Material, 1);
  }
  Material->SetTexture("_Obscurance", obscurance);
  Graphics::Blit(source, destination, Material, 2);
}

Ref<Material> LegacyOcclusionFx::CreateMaterial(const Ref<platform::Shader>& shader) {
  return shader ? FxGraphicsUtil::NewMaterial(shader, FxHideFlags::Hidden) : nullptr;
}

// Runs at the start and again for each drawn frame, and does nothing while a material exists. The
// random texture is bound only when the material is created.
void LegacyOcclusionFx::CreateMaterials() {
  if (Material || !IsUsable(Shader)) return;
  Material = CreateMaterial(Shader);
  Material->SetTexture("_Random", RandomTexture);
}

void LegacyOcclusionFx::Start() {
  hasStarted = true;
  const bool hasDepth = FxGraphicsUtil::Supports(Format::Depth);
  if (hasDepth) CreateMaterials();
  // Support needs depth textures, a material and the exact pass count, because later draws choose
  // passes by index.
  Supported = hasDepth && Material && Material->PassCount() == LegacyOcclusionPasses;
  if (!Supported) SetEnabled(false);
}

void LegacyOcclusionFx::OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  // Supported is false until Start has run. Without this check, an earlier frame would disable the
  // effect in the next step.
  if (!hasStarted) return Graphics::Blit(source, destination);
  if (!Supported || !IsUsable(Shader)) {
    SetEnabled(false);
    return Graphics::Blit(source, destination);
  }
  CreateMaterials();
  // Must come before Estimate, which divides by Downsampling and OcclusionAttenuation; the limits
  // keep both above zero.
  ClampSettings();
  TemporaryTexture occlusion = Estimate(source);
  // Binds the current occlusion, draws a blurred one at source size and then replaces it. The
  // first call therefore also enlarges a downsampled estimate.
  auto blur = [&](const Ref<Texture>& input, const Vector4& offsets) {
    Material->SetVector(BlurOffsetsId, offsets);
    Material->SetTexture("_Occlusion", occlusion);
    occlusion = TemporaryTexture::Drawn(input, FxSize::Of(source), Format::Default, Material, 3);
  };
  if (Blur > 0) {
    // Offsets are shares of the picture: a blur of 2 on a width of 1920 gives 2 / 1920. Horizontal
    // comes first, then vertical works on its result.
    blur({}, {static_cast<float>(Blur) / source->Width(), 0});
    blur(source, {0, static_cast<float>(Blur) / source->Height()});
  }
  Material->SetTexture("_Occlusion", occlusion);
  Graphics::Blit(source, destination, Material, 4);
}

void LegacyOcclusionFx::ClampSettings() {
  Radius = Mathf::Clamp(Radius, 0.05f, 1);
  OcclusionIntensity = Mathf::Clamp(OcclusionIntensity, 0.5f, 4);
  Blur = Mathf::Clamp(Blur, 0, 4);
  Downsampling = Mathf::Clamp(Downsampling, 1, 6);
  OcclusionAttenuation = Mathf::Clamp(OcclusionAttenuation, 0.2f, 2);
  MinZ = Mathf::Clamp(MinZ, 0.00001f, 0.5f);
}

TemporaryTexture LegacyOcclusionFx::Estimate(const Ref<RenderTexture>& source) {
  const Camera& camera = *GetComponent<Camera>();
  // Without a random texture the noise counts as 1 by 1, which keeps the scale below defined. A
  // 960 by 540 target with 64 by 64 noise gives a scale of 15 by about 8.44.
  const FxSize size = FxSize::Of(source) / Downsampling,
               noise = RandomTexture ? FxSize::Of(RandomTexture) : FxSize{1, 1};
  // Half the height of the view at the far plane. A 60 degree view with the far plane at 1000
  // gives about 577; multiplying by the aspect gives half the width.
  const float up = std::tan(camera.FieldOfView * 0.5f * Mathf::Deg2Rad) * camera.FarClipPlane;
  Material->SetVector("_FarCorner", {up * camera.Aspect(), up, camera.FarClipPlane});
  Material->SetVector("_NoiseScale", Vector3(size.AsVector() / noise.AsVector()));
  Material->SetVector("_Settings", {Radius, MinZ, 1 / OcclusionAttenuation, OcclusionIntensity});
  // SampleCount is used directly as the pass index, so 0 to 2 choose the estimating passes.
  return TemporaryTexture::Drawn(Blur < 1 ? source : nullptr, size, Format::Default, Material, SampleCount);
}

void DepthCreaseFx::Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  const FxSize size = FxSize::Of(source);
  const auto depth = TemporaryTexture::Drawn(source, size, Format::Default, depthFetch);
  // Drawing without a material makes a plain half-size copy. With Softness 0, this copy alone is
  // what the depth is compared with.
  auto blurred = TemporaryTexture::Drawn(depth, size / 2, Format::Default);
  for (int i = 0; i < Softness; ++i) BlurBothWays(Spread, size.Aspect(), blurred, blur);
  apply->SetTexture("_Depth", depth);
  apply->SetTexture("_BlurredDepth", blurred);
  apply->SetFloat("_Intensity", Intensity);
  Graphics::Blit(source, destination, apply);
}

void DepthNormalsScreenEffect::EnsureInitialised() {
  if (!isInitialised) Initialise();
}

// Releases the previous material and patterns first, so that repeated calls do not pile them up.
// Without a shader the flag stays false, and OnRenderImage copies the picture and tries again next
// frame.
void DepthNormalsScreenEffect::Initialise() {
  OnDisable();
  Ref<Shader> shader = FxShader("DepthNormalsShading");
  if (!shader) return;
  material = FxGraphicsUtil::NewMaterial(shader, FxHideFlags::Hidden);
  camera = GetComponent<Camera>();
  // Adding the flags keeps depth modes that something else has requested on the same camera.
  camera->DepthTextureMode |= DepthTexture::Depth | DepthTexture::DepthNormals;
  Make5x5Pattern();
  Make3x3Pattern();
  isInitialised = true;
}

// Each rank from 0 to 8 appears once, so the nine pixels get nine different shares.
void DepthNormalsScreenEffect::Make3x3Pattern() { pattern3x3 = MakePattern(3, {0, 7, 3, 6, 5, 2, 4, 1, 8}); }

// Each rank from 0 to 24 appears once; the largest share is 24 / 25, or 0.96.
void DepthNormalsScreenEffect::Make5x5Pattern() {
  pattern5x5 =
      MakePattern(5, {16, 23, 0, 7, 14, 22, 4, 6, 13, 15, 3, 5, 12, 19, 21, 9, 11, 18, 20, 2, 10, 17, 24, 1, 8});
}

void DepthNormalsScreenEffect::ClampSettings() {
  FadeDistance = std::max(0.0f, FadeDistance);
  FadeLength = std::max(0.001f, FadeLength);
  DepthTolerance = std::max(0.000001f, DepthTolerance);
}

// Also the first step of Initialise, so it has to cope with fields that are still empty. Clearing
// the flag makes the next OnEnable build everything again.
void DepthNormalsScreenEffect::OnDisable() {
  FxGraphicsUtil::DestroyNow(material, pattern3x3, pattern5x5);
  isInitialised = false;
}

void DepthNormalsScreenEffect::OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  EnsureInitialised();
  if (!isInitialised) return Graphics::Blit(source, destination);
  SetSettings();
  // SetSettings has to come first, because both the estimate and the smoothing draw with this
  // material.
  const TemporaryTexture term = Smoothed(Estimate(source), FxSize::Of(source));
  material->SetTexture("_Term", term);
  Graphics::Blit(source, destination, material, AlternateComposite ? 5 : 3);
}

void DepthNormalsScreenEffect::SetSettings() {
  material->SetTexture("_Pattern", SmallPattern ? pattern3x3 : pattern5x5);
  material->SetInt("_SmallPattern", SmallPattern);
  material->SetMatrix("_InverseProjection", camera->ProjectionMatrix().Inverse());
  material->SetFloat("_Radius", Radius);
  material->SetFloat("_Bias", Bias);
  material->SetFloat("_DepthTolerance", DepthTolerance);
  material->SetFloat("_Thickness", Thickness);
  material->SetFloat("_Intensity", Intensity);
  material->SetFloat("_Power", Power);
  material->SetFloat("_ColorBleed", ColorBleed);
  material->SetFloat("_BrightnessThreshold", BrightnessThreshold);
  material->SetFloat("_FadeDistance", FadeDistance);
  material->SetFloat("_FadeLength", FadeLength);
  material->SetFloat("_PreserveDetails", PreserveDetails);
  material->SetInt("_ReduceSelfBleeding", ReduceSelfBleeding);
  material->SetInt("_Orthographic", camera->Orthographic);
  material->SetInt("_HalfSize", HalfResolution);
}

TemporaryTexture DepthNormalsScreenEffect::Estimate(const Ref<RenderTexture>& source) {
  const FxSize size = FxSize::Of(source);
  // The colours are a quarter of the size in each direction, 480 by 270 for 1920 by 1080. Clamping
  // stops samples beyond one edge from reading the opposite one.
  const auto colors = TemporaryTexture::Drawn(source, size / 4, source->Format());
  colors->WrapMode = WrapMode::Clamp;
  material->SetTexture("_Colors", colors);
  // A ColorBleed of 0.0001 or less takes pass 1; the default of 1 takes pass 0.
  return TemporaryTexture::Drawn(source, HalfResolution ? size / 2 : size, Format::ARGBHalf, material,
                                 ColorBleed <= 0.0001f ? 1 : 0);
}

// Takes over the term and returns it at full size after two rounds of horizontal and vertical
// blur. An orthographic camera uses its own pass, and that case also sets the clip planes.
TemporaryTexture DepthNormalsScreenEffect::Smoothed(TemporaryTexture term, FxSize size) {
  material->SetFloat("_BlurTolerance", 0.1f);
  if (camera->Orthographic) {
    material->SetFloat("_Near", camera->NearClipPlane);
    material->SetFloat("_Far", camera->FarClipPlane);
  }
  const int pass = camera->Orthographic ? 6 : 2;
  const float step = HalfResolution ? 2 : 1;
  const TemporaryTexture between(size, Format::ARGBHalf);
  for (int round = 0; round < 2; ++round) {
    BlurAlong({step, 0}, term, between, material, pass);
    // The first horizontal blur has just read the half-size term into a full-size texture. The
    // term can now be replaced by a full-size one, but not earlier, or the estimate would be lost.
    if (round == 0 && HalfResolution) term = TemporaryTexture(size, Format::ARGBHalf);
    BlurAlong({0, step}, between, term, material, pass);
  }
  return term;
}

}  // namespace game
