#pragma once

#include "framework/component.h"
#include "platform/audio/audio_source.h"

namespace game {

/// On a battle object with a source of its own: another sound that goes with it.
struct HeldSoundSettings : PlainComponent {
  Ref<AudioSource> Prefab;
  FIELDS(PlainComponent, Prefab)
};
class SoundHolder : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
  Ref<AudioSource> Source, Instance;
};

}  // namespace game
