#pragma once

#include "framework/component.h"
#include "platform/audio/audio_source.h"

namespace game {

/// On a vehicle: the sounds of hits on the vehicle and of its explosion.
class HitSoundHolder : public Behaviour, public IComponent {
 public:
  Ref<AudioSource> Hit, Explosion;  // `Explosion` is optional
  FIELDS(Behaviour, Hit, Explosion)
};
/// On weapons: sounds for the surfaces that their shots hit.
class SurfaceSoundHolder : public Behaviour, public IComponent {
 public:
  Ref<AudioSource> First, Second;  // for surfaces of the kinds 1 to 3, and of the kinds 4 and 5
  FIELDS(Behaviour, First, Second)
};

}  // namespace game
