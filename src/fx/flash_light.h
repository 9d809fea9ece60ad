#pragma once

#include "framework/component.h"
#include "platform/core/curves.h"

namespace platform {
class Light;
class ParticleSystem;
}  // namespace platform

namespace game {

/// What the player's machine can afford; on the weapon.
struct EffectQualitySettings : PlainComponent {
  bool LightsEnabled = true;
  std::array<int, 3> ParticleLimitsA{1000, 1000, 1000}, ParticleLimitsB{1000, 1000, 1000};
  FIELDS(PlainComponent, LightsEnabled, ParticleLimitsA, ParticleLimitsB)
};

/// The flash of a weapon: two lights that flare up while it fires and die down afterwards. The second one stands as far
/// out as nothing is in its way.
class FlashLightEffect : public Behaviour {
 public:
  float LightReach = 0;                                     // metres beyond the second light's place
  AnimationCurve IntensityCurveA, IntensityCurveB;          // over seconds
  Ref<Light> LightA, LightB;                                //
  float LightFollowSpeed = 1, LightFollowSpeedBlocked = 4;  // shares of the way per second
  FIELDS(Behaviour, LightReach, IntensityCurveA, IntensityCurveB, LightA, LightB, LightFollowSpeed,
         LightFollowSpeedBlocked)

  void Play();
  void Stop();
  virtual void ApplyEffectQuality(const EffectQualitySettings& quality);

  void Awake() override;
  void Update() override;
  void LateUpdate() override { FollowSurface(); }

 private:
  void FollowSurface();

  Ref<ParticleSystem> particles;
  float timeA = 0, timeB = 0;  // seconds into the curves
  float rate = 1;              // 1 flares up, -1 dies down
  Vector3 restLocalPosition;   // of the second light
  bool keepEnabled = true;
};

/// Throws particles as well, as many as the player's machine can afford.
class ParticleFlashLightEffect : public FlashLightEffect {
 public:
  std::array<Ref<ParticleSystem>, 3> ExtraParticles;
  FIELDS(FlashLightEffect, ExtraParticles)

  void ApplyEffectQuality(const EffectQualitySettings& quality) override;
  void AddCollisionLayer(int layer);  // for the second and third
};

}  // namespace game
