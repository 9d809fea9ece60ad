#pragma once

#include "framework/component.h"
#include "platform/audio/audio_source.h"

namespace game {

/// On the prefab of a battle object with a sound of its own: a second sound for the object.
struct HeldSoundSettings : Behaviour {
  Ref<AudioSource> Prefab;
  FIELDS(Behaviour, Prefab)
};
class SoundHolder : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
  Ref<AudioSource> Source, Instance;
};

}  // namespace game
