#pragma once

#include "framework/component.h"
#include "platform/audio/audio_source.h"

namespace game {

/// Plays a sound once at the entity's object, when the component is added.
struct SoundEffectComponent : Behaviour, IComponent {
  Ref<AudioSource> Source;  // source on a prefab
  FIELDS(Behaviour, Source)
};

}  // namespace game
