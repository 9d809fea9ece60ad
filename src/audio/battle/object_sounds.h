#pragma once

#include "framework/component.h"
#include "platform/audio/audio_source.h"

namespace game {

/// On the prefab of a battle object with a source of its own: another sound that goes with it.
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
