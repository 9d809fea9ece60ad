#pragma once

#include "framework/component.h"
#include "platform/audio/audio_source.h"

namespace game {

/// Sounds once at the entity's object, when it is added.
struct SoundEffectComponent : Behaviour, IComponent {
  Ref<AudioSource> Source;  // of a prefab
  FIELDS(Behaviour, Source)
};

}  // namespace game
