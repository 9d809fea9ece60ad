#pragma once

#include "framework/component.h"
#include "fx/weapons/muzzle_effects.h"
#include "platform/core/curves.h"
#include "platform/graphics/light.h"

namespace game {

class MuzzlePoints;

/// On weapons that flash: what the player's machine can afford, by his graphics options.
struct EffectQualitySettings : PlainComponent {
  static constexpr int MaxParticles = 1000, ParticleLevels = 6;
  bool LightsEnabled = true;
  std::array<int, 3> ParticleLimitsA{MaxParticles, MaxParticles, MaxParticles}, ParticleLimitsB = ParticleLimitsA;
  FIELDS(PlainComponent, LightsEnabled, ParticleLimitsA, ParticleLimitsB)

  void TakeOptions();
};

/// Lights that flare up while a weapon fires. The second one goes forward until something is in its way.
class FlashLightEffect : public Behaviour {
 public:
  float LightReach = 0;  // metres beyond the second light's place
  AnimationCurve IntensityCurveA, IntensityCurveB;
  Ref<Light> LightA, LightB;
  float LightFollowSpeed = 1, LightFollowSpeedBlocked = 4;  // share of the way per second
  FIELDS(Behaviour, LightReach, IntensityCurveA, IntensityCurveB, LightA, LightB, LightFollowSpeed,
         LightFollowSpeedBlocked)
  Ref<EffectCompanion> LightExtraA, LightExtraB;
  Ref<ParticleSystem> Particles;
  float TimeA = 0, TimeB = 0;  // on the curves, in seconds
  float Rate = -1;             // 1 flaring up, -1 going out
  Vector3 RestLocalPosition;   // of the second light
  bool KeepEnabled = true;     // the quality allows lights

  void Awake() override;
  void Update() override;
  void LateUpdate() override { FollowSurface(); }
  void Play();
  void Stop();
  virtual void ApplyEffectQuality(const EffectQualitySettings& quality);

 private:
  void FollowSurface();
};

/// With three more particle systems, of which there can be less.
class FlashLightEffectWithParticles : public FlashLightEffect {
 public:
  std::array<Ref<ParticleSystem>, 3> ExtraParticles;
  FIELDS(FlashLightEffect, ExtraParticles)

 protected:
  void LimitParticles(const std::array<int, 3>& limits);
};
class ParticleFlashLightEffect : public FlashLightEffectWithParticles {
 public:
  void ApplyEffectQuality(const EffectQualitySettings& quality) override;
  void AddCollisionLayer(int layer);  // for the second and the third
};
/// Has its own limits of particles.
class FlashLightEffectWithParticlesB : public FlashLightEffectWithParticles {
 public:
  void ApplyEffectQuality(const EffectQualitySettings& quality) override;
};

/// On the turrets of weapons that flash.
class FlashLightEffectHolder : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;
  FIELDS(Behaviour, Prefab)
  Ref<FlashLightEffect> Instance;

  void Create(const MuzzlePoints& muzzles);
};

}  // namespace game
