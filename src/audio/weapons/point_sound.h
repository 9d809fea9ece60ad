#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "platform/audio/audio_source.h"

namespace game {

/// On a turret: the sound of its shots.
struct ShotSoundSettings : Behaviour, IComponent {
  Ref<AudioSource> Prefab;
  FIELDS(Behaviour, Prefab)
};
/// On a turret that fires a continuous stream instead of single shots.
struct StreamSoundMarker : Behaviour, IComponent {};
/// On a vehicle's model: the sound of its destruction.
struct DeathSoundSettings : Behaviour, IComponent {
  Ref<AudioSource> Prefab;
  FIELDS(Behaviour, Prefab)
};

/// On the entity of a sound that can outlive the vehicle.
struct SoundEntityComponent : PlainComponent {
  Ref<AudioSource> Source;
  FIELDS(PlainComponent, Source)
};
struct SoundEndedEvent : EcsEvent {};

}  // namespace game
