/*
 * Screen effects that blur the picture or build on a blurred copy, each drawing from a source to a
 * destination texture. Values go into material properties first and the blit that follows reads
 * them, so the order of these lines matters. Intermediate pictures are held in TemporaryTexture
 * values, many at a reduced size. The accumulation blur keeps its blended picture from frame to
 * frame, and the disk kernel effect keeps the samples and the rotation texture that Start prepares
 * and OnRenderImage needs.
 */
#include "render/postfx/standalone/blurs.h"

namespace game {
namespace {

using Format = RenderTextureFormat;

const bool hasShaders = DefineFxShaders(
    {{"QuickBlur", 5}, {"ConeTap"}, {"AreaBlur", 7}, {"Accumulation", 2}, {"Contrast"}, {"DiskKernel", 2}});

// One material serves all ConeTapBlurFx components. OnDisable destroys it through this same slot,
// so fetch it with SharedMaterial at each use and do not hold on to it.
PerRun<Ref<Material>> coneTapMaterial;

}  // namespace

void SeparableBlurFx::Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  // Halves the spread for each halving of the picture, so the blur covers a similar part of the
  // screen at any Downsample: a BlurSize of 3 with Downsample 1 gives 1.5.
  const float spread = std::ldexp(BlurSize, -Downsample);
  const int firstPass = BlurType == 0 ? 1 : 3;
  Material->SetVector("_Settings", {spread, -spread});
  source->FilterMode = FilterMode::Bilinear;
  auto picture = TemporaryTexture::Drawn(source, FxSize::Of(source) >> Downsample, source->Format(), Material, 0);
  for (int i = 0; i < BlurIterations; ++i) {
    // The spread grows by one each round, 1.5, 2.5, 3.5 and so on, and the two passes of a round
    // share it. With no iterations only the reduced copy from pass 0 is shown.
    Material->SetVector("_Settings", {spread + i, -spread - i});
    picture.Filter(Material, firstPass);
    picture.Filter(Material, firstPass + 1);
  }
  Graphics::Blit(picture, destination);
}

const Ref<Material>& ConeTapBlurFx::SharedMaterial() const {
  return LazyMaterial(Shader, *coneTapMaterial, FxHideFlags::NotSaved);
}

void ConeTapBlurFx::Start() {
  // The shader is tested first, so that no material is requested without one.
  if (!Shader || !SharedMaterial()->Shader()->IsSupported) SetEnabled(false);
}

void ConeTapBlurFx::OnDisable() { FxGraphicsUtil::DestroyNow(*coneTapMaterial); }

void ConeTapBlurFx::OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  const FxSize size = FxSize::Of(source) / 4;
  TemporaryTexture picture = Tapped(source, size, 1);
  // With a BlurSpread of 0.6 the offsets are 0.5, 1.1 and 1.7. The new picture is finished before
  // the assignment replaces the one it was read from.
  for (int i = 0; i < Iterations; ++i) picture = Tapped(picture, size, 0.5f + i * BlurSpread);
  Graphics::Blit(picture, destination);
}

TemporaryTexture ConeTapBlurFx::Tapped(const Ref<Texture>& source, FxSize size, float offset) const {
  TemporaryTexture result(size);
  Graphics::BlitMultiTap(source, result, SharedMaterial(),
                         {{-offset, -offset}, {-offset, offset}, {offset, offset}, {offset, -offset}});
  return result;
}

void AreaBlurFx::Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  Material->SetFloat("_BlurSize", std::max(MaxBlurSize, 0.0f));
  Material->SetFloat("_BlurArea", BlurArea);
  source->FilterMode = FilterMode::Bilinear;
  // Quality picks a pair of passes and Mode one of the two: quality 2 with a nonzero mode gives
  // pass 5. Quality must stay within 0 to 2, because pass 6 is the one that combines the pictures
  // below.
  const int pass = 2 * Quality + (Mode != 0 ? 1 : 0);
  if (Downsample <= 0) return Graphics::Blit(source, destination, Material, pass);
  const auto blurred =
      TemporaryTexture::Drawn(source, FxSize::Of(source) >> Downsample, source->Format(), Material, pass);
  Material->SetTexture("_Blurred", blurred);
  Graphics::Blit(source, destination, Material, 6);
}

void AccumulationBlurFx::OnDisable() {
  ShaderFxBase::OnDisable();
  FxGraphicsUtil::DestroyNow(accumulation);
}

void AccumulationBlurFx::OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  const FxSize size = FxSize::Of(source);
  if (!accumulation || FxSize::Of(accumulation) != size) {
    FxGraphicsUtil::DestroyNow(accumulation);
    accumulation = New<RenderTexture>(size.Width, size.Height, 0);
    accumulation->HideFlags = FxHideFlags::Hidden;
    // A new texture starts as a copy of the current picture, or the first blend would mix in
    // undefined content.
    Graphics::Blit(source, accumulation);
  }
  if (ExtraBlur) Graphics::Blit(TemporaryTexture::Drawn(accumulation, size / 4, Format::Default), accumulation);
  // The upper limit keeps _NewShare at 0.08 or more, so new frames still get through. The clamped
  // value is written back to the field.
  BlurAmount = Mathf::Clamp(BlurAmount, 0, 0.92f);
  Ref<Material> material = GetMaterial();
  material->SetMainTexture(accumulation);
  material->SetFloat("_NewShare", 1 - BlurAmount);
  Graphics::Blit(source, accumulation, material);
  Graphics::Blit(accumulation, destination);
}

void UnsharpContrastFx::Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  const FxSize size = FxSize::Of(source);
  auto blurred = TemporaryTexture::Drawn(source, size / 2, Format::Default);
  blurred = TemporaryTexture::Drawn(blurred, size / 4, Format::Default);
  // The offsets are fractions of the small picture: a 1920 by 1080 source leaves 480 by 270, so a
  // BlurSpread of 1 gives 1/270 down and 1/480 across.
  BlurAlong({0, BlurSpread / blurred->Height()}, blurred, blur);
  BlurAlong({BlurSpread / blurred->Width(), 0}, blurred, blur);
  composite->SetTexture("_Blurred", blurred);
  composite->SetFloat("_Intensity", Intensity);
  composite->SetFloat("_Threshold", Threshold);
  Graphics::Blit(source, destination, composite);
}

// Returns the center followed by three pairs of opposite points, at radii of about 0.29, 0.57 and
// 0.86 and turned by 60 degrees from pair to pair. The weights in W start at 0. DropMirrored
// relies on this order.
DiskKernelEffect::Samples DiskKernelEffect::InitialSamples() {
  Samples samples{{0, 0, 2, 0}};
  for (int i = 1; i <= 3; ++i) {
    const float radius = i / 3.5f, angle = (i - 1) * 1.0471976f;
    const Vector2 place(radius * std::sin(angle), radius * std::cos(angle));
    const float height = HemisphereHeight(radius, 0);
    samples.insert(samples.end(), {Vector3(place, height), Vector3(-place, height)});
  }
  return samples;
}

// Scales the samples from the unit disk to a grid of 2 * radius points a side, where the center
// sample lies at (radius, radius). On a tie the earlier sample wins, and an empty list gives -1.
int DiskKernelEffect::NearestSample(int x, int y, int radius, const Samples& samples) {
  const float r = static_cast<float>(radius);
  auto distance = [&](const Vector4& sample) {
    return Vector2(r * sample.X + r - x, r * sample.Y + r - y).SqrMagnitude();
  };
  return samples.empty() ? -1 : static_cast<int>(std::ranges::min_element(samples, {}, distance) - samples.begin());
}

/// A sample weighs as much as the part of the sphere above the points that are nearest to it.
int DiskKernelEffect::AccumulateWeights(Samples& samples) {
  constexpr int radius = 128;
  float total = 0;
  for (int i = 0; i < 2 * radius; ++i) {
    for (int j = 0; j < 2 * radius; ++j) {
      if (!InsideCircle(i, j, radius)) continue;
      const float height =
          HemisphereHeight(static_cast<float>(radius - j) / radius, static_cast<float>(radius - i) / radius);
      At(samples, NearestSample(i, j, radius, samples)).W += height;
      total += height;
    }
  }
  // Dividing by the total makes the weights add up to 1, provided that each W was 0 on entry.
  for (Vector4& sample : samples) sample.W /= total;
  return static_cast<int>(samples.size());
}

// Removes the second point of each pair: of seven samples, 6, 4 and 2 go and 0, 1, 3 and 5 stay.
// Going backwards keeps the remaining indexes valid. It has to follow the weighting, or the kept
// samples would also collect the points nearest to the dropped ones.
void DiskKernelEffect::DropMirrored(Samples& samples) {
  for (auto i = std::ssize(samples) - 1; i > 1; i -= 2) samples.erase(samples.begin() + i);
}

DiskKernelEffect::Samples DiskKernelEffect::BuildKernel() {
  Samples samples = InitialSamples();
  AccumulateWeights(samples);
  DropMirrored(samples);
  return samples;
}

Ref<Texture2D> DiskKernelEffect::MakeRotationTexture() {
  constexpr int side = 4;
  Ref<Texture2D> texture = New<Texture2D>(side, side, TextureFormat::RGBA32, false);
  float angle = 0;
  for (int x = 0; x < side; ++x) {
    // The angle runs on across both loops in steps of a sixteenth of pi, so pixel (1, 0) holds pi
    // / 4.
    for (int y = 0; y < side; ++y, angle += Mathf::Pi / (side * side))
      texture->SetPixel(x, y, {std::sin(angle), std::cos(angle), 0});
  }
  texture->Apply();
  return texture;
}

float DiskKernelEffect::ScreenScale() const {
  // The point lies one unit ahead of the camera and SampleDistance to its side. Subtracting the
  // middle, 0.5, leaves that distance as a fraction of the screen width.
  const Vector3 point = GetTransform()->LocalToWorldMatrix().MultiplyPoint({SampleDistance, 0, 1});
  return GetComponent<Camera>()->WorldToViewportPoint(point).X - 0.5f;
}

void DiskKernelEffect::Start() {
  material = New<Material>(Shader);
  blur = GetComponent<SeparableBlurFx>();
  // Keeps the component from blurring the screen by itself; OnRenderImage calls it directly. It
  // must sit on the same object.
  blur->SetEnabled(false);
  screenScale = ScreenScale();
  kernel = BuildKernel();
  rotationTexture = MakeRotationTexture();
}

void DiskKernelEffect::OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  if (kernel.empty()) return Graphics::Blit(source, destination);  // it has not started
  material->SetTexture("_Rotations", rotationTexture);
  material->SetFloat("_CenterWeight", kernel.front().W);
  material->SetFloat("_ScreenScale", screenScale);
  material->SetFloat("_SampleDistance", SampleDistance);
  material->SetFloat("_Strength", Strength);
  material->SetFloat("_Falloff", Falloff);
  // Sample 0 is the center and went in as _CenterWeight, so the names start at _Sample1.
  for (std::size_t i = 1; i < kernel.size(); ++i) material->SetVector("_Sample" + std::to_string(i), kernel[i]);

  const TemporaryTexture blurred(FxSize::Of(source));
  // Pass 0 draws the raw result, the borrowed blur smooths it, and pass 1 lays it over the source.
  blur->OnRenderImage(TemporaryTexture::Drawn(source, FxSize::Of(source), Format::Default, material, 0), blurred);
  material->SetTexture("_Filtered", blurred);
  Graphics::Blit(source, destination, material, 1);
}

}  // namespace game
