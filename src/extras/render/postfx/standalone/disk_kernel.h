#pragma once

#include "extras/render/postfx/standalone/blurs.h"

namespace game {

/// Filters with a few samples on a disk, which is rotated differently at each pixel. The SeparableBlurFx on the same
/// object then smooths the result.
class DiskKernelEffect : public Behaviour, public ImageEffect {
 public:
  using Requires = Needs<SeparableBlurFx>;
  using Samples = std::vector<Vector4>;  // position on the unit disk, height of the sphere there, weight

  float SampleDistance = 2, Strength = 2, Falloff = 2;
  Ref<platform::Shader> Shader = FxShader("DiskKernel");
  FIELDS(Behaviour, SampleDistance, Strength, Falloff, Shader)

  static Samples InitialSamples();
  static int NearestSample(int x, int y, int radius, const Samples& samples);  // -1 if there is no sample
  static int AccumulateWeights(Samples& samples);
  static void DropMirrored(Samples& samples);
  static Samples BuildKernel();
  static Ref<Texture2D> MakeRotationTexture();
  static float HemisphereHeight(float x, float y) { return 2 * std::sqrt(1 - (x * x + y * y)); }
  static bool InsideCircle(int a, int b, int r) { return r * r > (r - a) * (r - a) + (r - b) * (r - b); }
  float ScreenScale() const;  // share of the screen's width that SampleDistance covers at a distance of 1

  void Start() override;
  void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;

 private:
  Samples kernel;
  Ref<Texture2D> rotationTexture;
  float screenScale = 0;
  Ref<Material> material;
  Ref<SeparableBlurFx> blur;
};

}  // namespace game
