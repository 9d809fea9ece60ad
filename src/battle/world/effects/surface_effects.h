#pragma once

#include "framework/component.h"
#include "platform/graphics/particles.h"
#include "platform/graphics/texture.h"

namespace game {

struct FloatRange {
  float Min = 0, Max = 0;
  RECORD(Min, Max)

  float Random() const { return platform::Random::Range(Min, Max); }
};
struct ColorRange {
  Color A, B;
  RECORD(A, B)

  Color Random() const { return Color::Lerp(A, B, platform::Random::Value()); }
};

/// What a surface throws up when something strikes it or rolls over it.
class SurfaceEffectVariant : public Behaviour {
 public:
  static constexpr int DefaultKind = 5;

  int Kind = 0;  // of the surface: 1 to 3 sound like one, 4 and 5 like another
  Ref<ParticleSystem> Particles;
  float MinSpeed = 0, FullSpeed = 0;  // m/s: of impacts that just show nothing, and of the strongest ones
  FloatRange RollRate, Rate;          // emissions per second
  FloatRange Lifetime, Speed, Size;   // of particles
  FloatRange Rotation;                // degrees
  ColorRange Colors;
  float InheritVelocity = 0;   // share of the impact's
  float LandingThreshold = 0;  // compression from which a landing shows
  FIELDS(Behaviour, Kind, Particles, MinSpeed, FullSpeed, RollRate, Rate, Lifetime, Speed, Size, Rotation, Colors,
         InheritVelocity, LandingThreshold)

  Particle BuildParticle(const Vector3& position, const Vector3& direction, const Vector3& inheritedVelocity,
                         float intensity) const;
  void EmitImpact(const Vector3& position, const Vector3& velocity) const;
};

/// One of the surfaces of an object: where the mask is this bright.
struct SurfaceMaskVariant {
  float MinLuminance = 0, MaxLuminance = 0;
  Ref<Texture2D> Mask;  // none: everywhere
  Ref<SurfaceEffectVariant> Variant;
  RECORD(MinLuminance, MaxLuminance, Mask, Variant)
};
struct SurfaceObjectEntry {
  Ref<Transform> Target;
  std::vector<SurfaceMaskVariant> Variants;
  RECORD(Target, Variants)
};

/// Knows the surfaces of a scene.
class SurfaceEffectTable : public Behaviour, public IComponent {
 public:
  Ref<SurfaceEffectVariant> Default, LowQualityDefault;
  int MinQualityLevel = 1;  // up to this level everything is the LowQualityDefault
  int SearchParents = 0;    // above 0 objects have the surfaces of those above them
  std::vector<SurfaceObjectEntry> Entries;
  FIELDS(Behaviour, Default, LowQualityDefault, MinQualityLevel, SearchParents, Entries)

  void Awake() override { Init(); }
  void Init();
  Ref<SurfaceEffectVariant> Select(Ref<Transform> hit, const Vector2& uv) const;  // none without a default

 private:
  OrderedMap<Ref<Transform>, std::vector<SurfaceMaskVariant>> lookup;
};

}  // namespace game
