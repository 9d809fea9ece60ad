/*
 * Chooses the effect for a surface that was hit and builds its particles. The table must be
 * initialised before Select, which reads the lookup made from Entries. A variant then turns the
 * speed of an impact into an intensity that scales its particle's speed, size and opacity.
 */
#include "battle/world/effects/surface_effects.h"

#include "battle/world/effects/particle_emission.h"
#include "platform/machine/quality.h"

namespace game {

REGISTER(SurfaceEffectVariant);
REGISTER(SurfaceEffectTable);

Particle SurfaceEffectVariant::BuildParticle(const Vector3& position, const Vector3& direction,
                                             const Vector3& inheritedVelocity, float intensity) const {
  Particle particle;
  particle.RandomSeed = ParticleEmitUtil::NewSeed();
  particle.Rotation3D.Z = Rotation.Random();
  particle.Velocity = direction * Speed.Random() * intensity + InheritVelocity * inheritedVelocity;
  particle.StartSize = Size.Random() * intensity;
  particle.StartLifetime = particle.RemainingLifetime = Lifetime.Random();
  Color color = Colors.Random();
  // Opacity falls faster than size: an intensity of 0.5 halves the size but leaves a quarter of
  // the alpha.
  color.A *= intensity * intensity;
  particle.StartColor = Color32(color);
  particle.Position = position;
  return particle;
}

void SurfaceEffectVariant::EmitImpact(const Vector3& position, const Vector3& velocity) const {
  const float speed = velocity.Magnitude();
  if (!(speed > MinSpeed)) return;
  // Runs from 0.5 to 1. With MinSpeed 2 and FullSpeed 10, a speed of 6 gives (0.5 + 1) * 0.5 =
  // 0.75.
  const float intensity = (Mathf::Clamp01((speed - MinSpeed) / (FullSpeed - MinSpeed)) + 1) * 0.5f;
  const float x = Random::Range(-0.1f, 0.1f), y = Random::Range(0.9f, 1.0f), z = Random::Range(-0.1f, 0.1f);
  ParticleEmitUtil::EmitParticle(Particles,
                                 BuildParticle(position, Vector3(x, y, z).Normalized(), velocity, intensity));
}

void SurfaceEffectTable::Init() {
  if (!Default) {
    for (const Ref<SurfaceEffectVariant>& variant : FindObjectsOfType<SurfaceEffectVariant>()) {
      // Assigned before the test, so that without a variant of DefaultKind the last one found
      // remains.
      Default = variant;
      if (variant->Kind == SurfaceEffectVariant::DefaultKind) break;
    }
  }
  if (!LowQualityDefault) LowQualityDefault = Default;
  lookup.clear();
  for (const SurfaceObjectEntry& entry : Entries) {
    if (entry.Target) lookup.Add(entry.Target, entry.Variants);
  }
}

Ref<SurfaceEffectVariant> SurfaceEffectTable::Select(Ref<Transform> hit, const Vector2& uv) const {
  if (QualitySettings::GetQualityLevel() <= MinQualityLevel || !hit) return LowQualityDefault;
  const std::vector<SurfaceMaskVariant>* surfaces;
  while (!(surfaces = lookup.Find(hit))) {
    // SearchParents is a switch and not a depth: any value above 0 climbs up to the root.
    if (SearchParents > 0) hit = hit->Parent();
    if (SearchParents <= 0 || !hit) return Default;
  }
  // The order of the variants matters: the first match wins, and one without a mask hides those
  // after it.
  for (const SurfaceMaskVariant& surface : *surfaces) {
    if (!surface.Mask) return surface.Variant;
    const Color mask = surface.Mask->GetPixelBilinear(uv.X, uv.Y);
    // The weights add up to 1, so a white pixel has luminance 1. Both limits are inclusive.
    const float luminance = 0.299f * mask.R + 0.587f * mask.G + 0.114f * mask.B;
    if (surface.MinLuminance <= luminance && luminance <= surface.MaxLuminance) return surface.Variant;
  }
  return Default;
}

}  // namespace game
