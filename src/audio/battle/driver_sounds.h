#pragma once

#include "audio/players/sound_player.h"
#include "audio/players/tracked_sound.h"
#include "framework/component.h"

namespace game {

// Sounds that only the player hears.

// On the entity with the battle's mixer.

/// A voice that comments on the battle.
struct AnnouncerSounds : PlainComponent {
  Ref<TrackedSound> Ready, Go, Lost, Back, Score, Over;
  FIELDS(PlainComponent, Ready, Go, Lost, Back, Score, Over)
};
struct TrackedSoundSettings : PlainComponent {
  float Delay = 0;  // seconds
  bool Track = true;
  float Volume = 1;
  FIELDS(PlainComponent, Delay, Track, Volume)
};

// On the models of vehicles.

/// Two loops that only the player hears: one while other vehicles can drive through the player's vehicle, one while it
/// is destroyed.
struct DriverLoops : Behaviour, IComponent {
  Ref<GameObject> GhostPrefab, DeathPrefab;
  FIELDS(Behaviour, GhostPrefab, DeathPrefab)

  Ref<SoundPlayer> Ghost, Death;
};

}  // namespace game
