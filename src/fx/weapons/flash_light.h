#pragma once

#include "framework/component.h"
#include "fx/beams/effect_companion.h"
#include "platform/core/curves.h"
#include "platform/graphics/light.h"
#include "platform/graphics/particles.h"

namespace game {

class MuzzlePoints;

/// On weapons that flash: the lights and the number of particles that the player's graphics options allow.
struct EffectQualitySettings : PlainComponent {
  static constexpr int MaxParticles = 1000, ParticleLevels = 6;
  bool LightsEnabled = true;
  std::array<int, 3> ParticleLimitsA{MaxParticles, MaxParticles, MaxParticles}, ParticleLimitsB = ParticleLimitsA;
  FIELDS(PlainComponent, LightsEnabled, ParticleLimitsA, ParticleLimitsB)

  void TakeOptions();
};

/// Lights that flare up while a weapon fires. The second light moves forwards to the next obstacle.
class FlashLightEffect : public Behaviour {
 public:
  float LightReach = 0;  // metres beyond the second light's original position
  AnimationCurve IntensityCurveA, IntensityCurveB;
  Ref<Light> LightA, LightB;
  float LightFollowSpeed = 1, LightFollowSpeedBlocked = 4;  // share of the remaining distance per second
  FIELDS(Behaviour, LightReach, IntensityCurveA, IntensityCurveB, LightA, LightB, LightFollowSpeed,
         LightFollowSpeedBlocked)
  Ref<EffectCompanion> LightExtraA, LightExtraB;
  Ref<ParticleSystem> Particles;
  float TimeA = 0, TimeB = 0;  // current positions on the curves, in seconds
  float Rate = -1;             // 1 while the lights flare up, -1 while they go out
  Vector3 RestLocalPosition;   // original position of the second light
  bool KeepEnabled = true;     // false if the graphics quality allows no lights

  void Awake() override;
  void Update() override;
  void LateUpdate() override { FollowSurface(); }
  void Play();
  void Stop();
  virtual void ApplyEffectQuality(const EffectQualitySettings& quality);

 private:
  void FollowSurface();
};

/// A flash with three more particle systems. The number of their particles can be limited.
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
  void AddCollisionLayer(int layer);  // lets the second and the third of `ExtraParticles` collide with a layer
};
/// Limits its particles by `ParticleLimitsB`, not by `ParticleLimitsA`.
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
