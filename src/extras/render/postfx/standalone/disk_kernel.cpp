/*
 * Filters the picture with samples on a disk in a first pass, smooths the outcome with a separable
 * blur, and applies it to the picture in a second pass. The kernel, rotation texture and material
 * are made once at the start, and every frame only hands them to the shader. The kernel is built
 * in a fixed order: place mirrored samples, weigh them over the whole disk, then drop one of each
 * pair.
 */
#include "extras/render/postfx/standalone/disk_kernel.h"

namespace game {

using Format = RenderTextureFormat;

static const bool hasShader = DefineFxShaders({{"DiskKernel", 2}});

// Gives 7 samples: the centre, then three pairs at radii of about 0.29, 0.57 and 0.86, turned by
// 0, 60 and 120 degrees. Each sample is followed by its mirror image, and DropMirrored relies on
// this order. Dividing by 3.5 keeps the outermost pair inside the disk, where the sphere still has
// a height.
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

int DiskKernelEffect::NearestSample(int x, int y, int radius, const Samples& samples) {
  const float r = static_cast<float>(radius);
  auto distance = [&](const Vector4& sample) {
    // Maps the sample from -1..1 to the grid's 0..2r: with r = 128, an X of 0.5 lands at 192.
    // Squared distances are enough for a comparison, and the first sample wins a tie.
    return Vector2(r * sample.X + r - x, r * sample.Y + r - y).SqrMagnitude();
  };
  return samples.empty() ? -1 : static_cast<int>(std::ranges::min_element(samples, {}, distance) - samples.begin());
}

/// Each point of the disk adds the height of the sphere above it to the weight of the nearest sample. The weights sum
/// up to 1.
int DiskKernelEffect::AccumulateWeights(Samples& samples) {
  constexpr int radius = 128;
  float total = 0;
  for (int i = 0; i < 2 * radius; ++i) {
    for (int j = 0; j < 2 * radius; ++j) {
      // Strictly inside, so the square root in HemisphereHeight never gets a negative number.
      if (!InsideCircle(i, j, radius)) continue;
      const float height =
          HemisphereHeight(static_cast<float>(radius - j) / radius, static_cast<float>(radius - i) / radius);
      At(samples, NearestSample(i, j, radius, samples)).W += height;
      total += height;
    }
  }
  for (Vector4& sample : samples) sample.W /= total;
  return static_cast<int>(samples.size());
}

void DiskKernelEffect::DropMirrored(Samples& samples) {
  // Goes from the back so that erasing does not shift the indices still to come. Of 7 samples it
  // removes 6, 4 and 2, which leaves the centre and one of each pair.
  for (auto i = std::ssize(samples) - 1; i > 1; i -= 2) samples.erase(samples.begin() + i);
}

DiskKernelEffect::Samples DiskKernelEffect::BuildKernel() {
  Samples samples = InitialSamples();
  AccumulateWeights(samples);
  // Has to follow the weighing, in which the mirror images take their share of the disk. The kept
  // weights are not rescaled.
  DropMirrored(samples);
  return samples;
}

Ref<Texture2D> DiskKernelEffect::MakeRotationTexture() {
  constexpr int side = 4;
  Ref<Texture2D> texture = New<Texture2D>(side, side, TextureFormat::RGBAHalf, false);
  float angle = 0;
  for (int x = 0; x < side; ++x) {
    // The 16 texels hold angles from 0 to 15/16 of a half turn. More is not needed for mirrored
    // pairs, since a half turn only swaps the two. The half-float format can hold the negative
    // cosines.
    for (int y = 0; y < side; ++y, angle += Mathf::Pi / (side * side))
      texture->SetPixel(x, y, {std::sin(angle), std::cos(angle), 0});
  }
  texture->Apply();
  return texture;
}

float DiskKernelEffect::ScreenScale() const {
  const Vector3 point = GetTransform()->LocalToWorldMatrix().MultiplyPoint({SampleDistance, 0, 1});
  // The middle of the view has X = 0.5, so a point seen at 0.6 gives 0.1.
  return GetComponent<Camera>()->WorldToViewportPoint(point).X - 0.5f;
}

void DiskKernelEffect::Start() {
  blur = GetComponent<SeparableBlurFx>();
  // The blur must not filter the picture on its own; OnRenderImage calls it directly.
  blur->SetEnabled(false);
  if (!IsUsable(Shader)) return SetEnabled(false);
  material = New<Material>(Shader);
  screenScale = ScreenScale();
  kernel = BuildKernel();
  rotationTexture = MakeRotationTexture();
}

void DiskKernelEffect::OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  if (kernel.empty()) return Graphics::Blit(source, destination);  // Start was not called yet
  material->SetTexture("_Rotations", rotationTexture);
  material->SetFloat("_CenterWeight", kernel.front().W);
  material->SetFloat("_ScreenScale", screenScale);
  material->SetFloat("_SampleDistance", SampleDistance);
  material->SetFloat("_Strength", Strength);
  material->SetFloat("_Falloff", Falloff);
  // The centre sends only its weight, so the names start at _Sample1 and end at _Sample3 for the
  // four samples of BuildKernel.
  for (std::size_t i = 1; i < kernel.size(); ++i) material->SetVector("_Sample" + std::to_string(i), kernel[i]);

  const TemporaryTexture blurred(FxSize::Of(source));
  blur->OnRenderImage(TemporaryTexture::Drawn(source, FxSize::Of(source), Format::Default, material, 0), blurred);
  material->SetTexture("_Filtered", blurred);
  Graphics::Blit(source, destination, material, 1);
}

}  // namespace game
