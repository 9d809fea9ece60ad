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

/// The particles of a surface when something hits it or rolls over it.
class SurfaceEffectVariant : public Behaviour {
 public:
  static constexpr int DefaultKind = 5;

  int Kind = 0;  // kind of surface; hits on 1 to 3 have one sound, on 4 and 5 another
  Ref<ParticleSystem> Particles;
  float MinSpeed = 0, FullSpeed = 0;  // m/s: impacts above MinSpeed are visible, and strongest at FullSpeed
  FloatRange RollRate, Rate;          // emissions per second
  FloatRange Lifetime, Speed, Size;   // of particles
  FloatRange Rotation;                // degrees
  ColorRange Colors;
  float InheritVelocity = 0;   // share of the impact's velocity that the particles get
  float LandingThreshold = 0;  // a landing raises dust if it compresses the suspension by a greater share
  FIELDS(Behaviour, Kind, Particles, MinSpeed, FullSpeed, RollRate, Rate, Lifetime, Speed, Size, Rotation, Colors,
         InheritVelocity, LandingThreshold)

  Particle BuildParticle(const Vector3& position, const Vector3& direction, const Vector3& inheritedVelocity,
                         float intensity) const;
  void EmitImpact(const Vector3& position, const Vector3& velocity) const;
};

/// One of the surfaces of an object: the part where the mask has this brightness.
struct SurfaceMaskVariant {
  float MinLuminance = 0, MaxLuminance = 0;
  Ref<Texture2D> Mask;  // null: the whole object
  Ref<SurfaceEffectVariant> Variant;
  RECORD(MinLuminance, MaxLuminance, Mask, Variant)
};
struct SurfaceObjectEntry {
  Ref<Transform> Target;
  std::vector<SurfaceMaskVariant> Variants;
  RECORD(Target, Variants)
};

/// Finds the effects for each object of a scene.
class SurfaceEffectTable : public Behaviour, public IComponent {
 public:
  Ref<SurfaceEffectVariant> Default, LowQualityDefault;
  int MinQualityLevel = 1;  // up to this quality level, all objects have LowQualityDefault
  int SearchParents = 0;    // above 0, objects without an entry use that of their parents
  std::vector<SurfaceObjectEntry> Entries;
  FIELDS(Behaviour, Default, LowQualityDefault, MinQualityLevel, SearchParents, Entries)

  void Awake() override { Init(); }
  void Init();
  Ref<SurfaceEffectVariant> Select(Ref<Transform> hit, const Vector2& uv) const;  // null without a default

 private:
  OrderedMap<Ref<Transform>, std::vector<SurfaceMaskVariant>> lookup;
};

}  // namespace game
