#pragma once

#include "framework/component.h"
#include "platform/audio/audio_source.h"

namespace game {

struct SoundSetEntry {
  Ref<GameObject> Prefab;
  float StartTime = 0;  // seconds into the clip
  float PlayDelay = 0;  // seconds
  RECORD(Prefab, StartTime, PlayDelay)

  Ref<AudioSource> Source;  // source of the instance
  float Volume = 1;         // the original volume of the source
  float Offset = 0;         // seconds in addition to `StartTime`
};

/// On the turret of a weapon that charges: the sounds of its states. Only one state has a sound at a time.
struct SoundSetSettings : Behaviour, IComponent {
  SoundSetEntry Tail, Shot;  // played together
  SoundSetEntry Charge;      // ends when the weapon is ready
  SoundSetEntry Drain;       // fades out with the charge
  FIELDS(Behaviour, Tail, Shot, Charge, Drain)
};
struct SoundSetState : PlainComponent {
  Ref<AudioSource> Current;
  OrderedMap<Ref<AudioSource>, float> Delays, StartTimes;  // seconds
};

struct SoundSet {
  static void SwitchTo(const Ref<AudioSource>& source, SoundSetState& state);  // null for silence
  // Plays the sound from its start time, not from the beginning of the clip.
  static void PlayEntry(const Ref<AudioSource>& source, const SoundSetState& state);
  static void StopCurrent(const SoundSetState& state);
};

}  // namespace game
