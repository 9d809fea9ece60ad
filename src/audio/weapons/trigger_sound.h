#pragma once

#include "framework/component.h"
#include "platform/audio/audio_source.h"

namespace game {

/// On weapons: a sound that plays while the trigger is held.
class HeldTriggerSound : public Behaviour, public IComponent {
 public:
  Ref<AudioSource> Source;
  FIELDS(Behaviour, Source)
};

}  // namespace game
