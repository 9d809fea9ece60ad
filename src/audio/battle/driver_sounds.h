#pragma once

#include "audio/players/sound_player.h"
#include "audio/players/tracked_sound.h"
#include "framework/component.h"

namespace game {

// What only the player hears, wherever he looks.

// Beside the battle's mixer.

/// A voice that tells the player how his battle goes.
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

// On vehicles' models.

/// Two loops for the player alone: while his vehicle touches nobody yet, and while it is dead.
struct DriverLoops : Behaviour, IComponent {
  Ref<GameObject> GhostPrefab, DeathPrefab;
  FIELDS(Behaviour, GhostPrefab, DeathPrefab)

  Ref<SoundPlayer> Ghost, Death;
};

}  // namespace game
