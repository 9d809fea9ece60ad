#pragma once

#include "extras/render/postfx/bloom_flare/bloom_flare_shared.h"

namespace game {

struct StreakLine {
  std::vector<Vector4> Offsets;  // positions of the samples
  RECORD(Offsets)
  Ref<RenderTexture> Texture;  // set during rendering

  void Release();
};

/// Blurs the bloom along two to four lines, like a star filter on a camera.
class BloomLineStreaks {
 public:
  bool Enabled = false;
  bool Early = false;  // changes the bloom itself; otherwise only the input of the flares
  // Half the length of a line, as a share of the screen's height. Changes of length and angle apply at the next
  // rebuild.
  float Length = 0.5f;
  Vector4 StreakVector = {0.05f, 0.018f, 1.34f, 0.18f};
  float Angle = 0;  // degrees
  int Shape = 1;    // number of lines minus 2
  std::vector<StreakLine> Lines;
  RECORD(Enabled, Early, Length, StreakVector, Angle, Shape, Lines)

  BloomLineStreaks() { RebuildCurrent(); }
  void SetShape(int value);
  void Rebuild(int shape);
  void RebuildCurrent() { Rebuild(Shape); }
  std::vector<Vector4> ComputeOffsets(int count, float degrees) const;
  void Render(const Ref<RenderTexture>& texture, const Ref<Material>& material);  // changes the texture itself
  void ReleaseLines();
};

/// Converts the bloom to flares with the colours of a gradient.
class BloomGradientRamp {
 public:
  float Intensity = 1, FactorA = 0.8f, FactorB = 0.1f;  // SetFactorA and SetFactorB also set the x of ColorA and ColorB
  bool Enabled = true;
  int Mode = 3;
  Vector4 ColorA = {0.8f, 0.228f, 1, 4}, ColorB = {0.1f, 0.573f, 1, 128};
  float FloatA = 2, FloatB = 1.51f;
  platform::Gradient Gradient = BloomFlareShared::Spectrum();
  int BlurIterations = 1;
  RECORD(Intensity, FactorA, FactorB, Enabled, Mode, ColorA, ColorB, FloatA, FloatB, Gradient, BlurIterations)
  Ref<Texture2D> RampTexture;

  // Negative values become 0.
  void SetIntensity(float value);
  void SetFactorA(float value);
  void SetFactorB(float value);
  void SetColorAStrength(float value) { ColorA.X = std::max(value, 0.0f); }
  void SetColorBStrength(float value) { ColorB.X = std::max(value, 0.0f); }

  void CreateRamp();
  void RefreshRamp();  // call it after the gradient was changed
  void DestroyRamp() { FxGraphicsUtil::DestroyNow(RampTexture); }
  Ref<RenderTexture> Render(const Ref<Material>& material, const Ref<RenderTexture>& source) const;
};

}  // namespace game
