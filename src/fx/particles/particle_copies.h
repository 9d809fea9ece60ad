#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"
#include "platform/graphics/particles.h"

namespace game {

/// On an entity that shows a copy of `Source` while it is a wreck or has a ClockedParticleCopy.
struct ParticleCopyRequest : Behaviour, IComponent {
  bool Enabled = true;
  Ref<ParticleSystem> Source;
  Ref<Transform> LocalPositionSource, Parent;
  FIELDS(Behaviour, Enabled, Source, LocalPositionSource, Parent)

  // The copies that were shown last. Their pool can already use them for another effect.
  Ref<GameObject> TimedCopy, CopyOnWreck;
};
/// From the server, on an entity with a ParticleCopyRequest: shows the copy for this time.
struct ClockedParticleCopy : PlainComponent, SharedMarker {
  float Duration = 0;  // seconds from now
  FIELDS(PlainComponent, Duration)
};

/// On weapons that fire with a delay: particles at the muzzle between trigger and shot.
class MuzzleParticleEffectSettings : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;
  FIELDS(Behaviour, Prefab)
};

}  // namespace game
