#pragma once

#include "framework/component.h"
#include "platform/graphics/particles.h"
#include "services/loop/game_time.h"

namespace game {

/// Added to an entity while something lasts: shows a copy of these particles, at most until then.
struct ParticleCopyRequest : PlainComponent {
  bool Enabled = true;
  Ref<ParticleSystem> Source;
  Ref<Transform> LocalPositionSource, Parent;
  FIELDS(PlainComponent, Enabled, Source, LocalPositionSource, Parent)
};
struct ClockedParticleCopy : ParticleCopyRequest {
  float EndTime = 0;  // on the engine's clock
  FIELDS(ParticleCopyRequest, EndTime)
};
struct GameTimedParticleCopy : ParticleCopyRequest {
  GameTime EndTime;
  FIELDS(ParticleCopyRequest, EndTime)
};

/// On weapons whose shot leaves some time after the trigger: particles at the muzzle until then.
class MuzzleParticleEffectSettings : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;
  FIELDS(Behaviour, Prefab)
};

}  // namespace game
