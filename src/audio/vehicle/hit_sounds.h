#pragma once

#include "framework/component.h"
#include "platform/audio/audio_source.h"

namespace game {

/// On vehicles: when they are hit, and when they blow up.
class HitSoundHolder : public Behaviour, public IComponent {
 public:
  Ref<AudioSource> Hit, Explosion;  // the second one may be missing
  FIELDS(Behaviour, Hit, Explosion)
};
/// On weapons: by the surface where their shots end.
class SurfaceSoundHolder : public Behaviour, public IComponent {
 public:
  Ref<AudioSource> First, Second;  // for the kinds 1 to 3, and for 4 and 5
  FIELDS(Behaviour, First, Second)
};

}  // namespace game
