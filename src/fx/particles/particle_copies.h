#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"
#include "platform/graphics/particles.h"

namespace game {

/// On an object: while a state of its entity lasts, a copy of these particles shows. A wreck is in such a state.
struct ParticleCopyRequest : Behaviour, IComponent {
  bool Enabled = true;
  Ref<ParticleSystem> Source;
  Ref<Transform> LocalPositionSource, Parent;
  FIELDS(Behaviour, Enabled, Source, LocalPositionSource, Parent)
  Ref<GameObject> Shown;  // the last one, which may show elsewhere by now
};
/// Any other state that the server knows.
struct ClockedParticleCopy : PlainComponent, SharedMarker {
  float Duration = 0;  // seconds, from now on
  FIELDS(PlainComponent, Duration)
};

/// On weapons whose shot leaves some time after the trigger: particles at the muzzle until then.
class MuzzleParticleEffectSettings : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;
  FIELDS(Behaviour, Prefab)
};

}  // namespace game
