#pragma once

#include "extras/render/postfx/bloom_flare/bloom_flare_shared.h"

namespace game {

struct GlareRay {
  int Passes = 0;
  float Length = 0;
  float Decay = 0;  // factor from one sample to the next
  float Angle = 0;  // radians
  RECORD(Passes, Length, Decay, Angle)
};

/// The shape of a star with one to four rays.
struct GlareShape {
  int Kind = 0;
  std::string Name;
  int RayCount = 2;
  int Passes = 4;
  float Length = 1;
  float Decay = 0.85f;
  float AngleOffset = 0;     // radians
  float CameraFactor = 0;    // how much the star rotates with the camera
  float AlternateDecay = 0;  // decay of every second ray, if above 0
  float AngleStep = 90;      // degrees between two rays; 0 or less distributes them evenly
  std::vector<GlareRay> Rays;
  RECORD(Kind, Name, RayCount, Passes, Length, Decay, AngleOffset, CameraFactor, AlternateDecay, AngleStep, Rays)

  void Rebuild();
  /// Changes a value and recalculates the rays: `shape.Set(&GlareShape::RayCount, 3)`.
  template <class T>
  void Set(T GlareShape::* field, std::type_identity_t<T> value) {
    this->*field = value;
    Rebuild();
  }
};

struct GlarePreset {
  int ShapeIndex = 0;
  float AngleOffset = 0;  // radians
  float ColorMix = 0;
  bool Enabled = true;
  GlareShape CustomShape;  // used by the custom preset
  RECORD(ShapeIndex, AngleOffset, ColorMix, Enabled, CustomShape)

  GlarePreset() = default;
  GlarePreset(int shapeIndex, float angleOffset = 0, float colorMix = 0.5f)
      : ShapeIndex(shapeIndex), AngleOffset(angleOffset), ColorMix(colorMix) {}

  float AngleOffsetDegrees() const { return AngleOffset * Mathf::Rad2Deg; }
  void SetAngleOffsetDegrees(float degrees) { AngleOffset = degrees * Mathf::Deg2Rad; }
};

/// Eight samples along a ray, followed by their mirror images.
struct GlarePassTaps {
  std::array<Vector4, 16> Offsets, Weights;
};
using GlareRayTaps = std::vector<GlarePassTaps>;

/// Values that are calculated once for each size of the picture.
struct GlareTapTables {
  std::vector<GlareRayTaps> Rays;
  float CameraFactor = 0;

  void Clear() { Rays.clear(); }
};

/// Draws long coloured rays around bright parts.
class BloomStarGlare {
 public:
  static constexpr int CustomPreset = 9, MostRays = 4, MostPasses = 4;

  std::vector<GlarePreset> CustomPresets;
  int CustomIndex = 0;
  bool Enabled = true;
  Vector4 Tint = Vector4::One;
  platform::Gradient Gradient = BloomFlareShared::Spectrum();  // colours along a ray
  int MaxPasses = MostPasses;
  int Preset = 0;
  float PassStep = 4;  // factor by which the reach grows from one pass to the next
  float WeightScale = 0.17f;
  float RayLength = 1;
  RECORD(CustomPresets, CustomIndex, Enabled, Tint, Gradient, MaxPasses, Preset, PassStep, WeightScale, RayLength)

  /// Changes a value and recalculates the tables: `glare.Set(&BloomStarGlare::RayLength, 2)`.
  template <class T>
  void Set(T BloomStarGlare::* field, std::type_identity_t<T> value) {
    this->*field = std::move(value);
    MarkDirty();
  }
  void SetPreset(int value);
  void SetWeightScale(float value) { Set(&BloomStarGlare::WeightScale, std::max(value, 0.0f)); }
  void SetCustomCount(int count);
  void MarkDirty() { isDirty = true; }

  /// `angle` is the heading of the camera in radians.
  void Render(const Ref<Material>& material, const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination,
              float angle);
  static void PackTaps(Material& material, const GlarePassTaps& taps, float weightScale, float rotation);
  void ReleaseAll();

 private:
  using ColorRow = std::array<Vector4, 8>;
  void BuildTables(FxSize size);
  ColorRow Colors(int row, float colorMix) const;
  void RenderCached(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination,
                    const Ref<Material>& material, float angle) const;

  GlareTapTables tables;
  FxSize cachedSize;
  bool isDirty = true;
};

}  // namespace game
