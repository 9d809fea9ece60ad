#pragma once

#include "audio/players/sound_slot.h"
#include "audio/players/tracked_sound.h"
#include "framework/component.h"

namespace game {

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

/// On the prefab of a battlefield's far noise.
struct FieldNoise : Behaviour, IComponent {
  Ref<SoundPlayer> Calm;               // before anybody has scored
  Ref<PlayerSlot> OtherSide, OwnSide;  // scored last
  FIELDS(Behaviour, Calm, OtherSide, OwnSide)
};
struct FieldNoiseSettings : PlainComponent {
  Ref<FieldNoise> Prefab;
  FIELDS(PlainComponent, Prefab)
};

// On the map.

/// Several players of which one sounds.
struct SoundSwitch : PlainComponent {
  Ref<SoundPlayer> Current;
  bool HasCurrent = false;  // it was started
  bool Finished = false;    // for good
  FIELDS(PlainComponent, Current, HasCurrent, Finished)

  void SwitchTo(const Ref<SoundPlayer>& player);
  void StartCurrent();
  void Finish();
};
struct FieldNoiseComponent : PlainComponent {
  Ref<FieldNoise> Noise;
  FIELDS(PlainComponent, Noise)
};

// On vehicles' models.

/// Two loops for the player alone: while his vehicle touches nobody yet, and while it is dead.
struct DriverLoops : Behaviour, IComponent {
  Ref<GameObject> GhostPrefab, DeathPrefab;
  FIELDS(Behaviour, GhostPrefab, DeathPrefab)

  Ref<SoundPlayer> Ghost, Death;
};

}  // namespace game
