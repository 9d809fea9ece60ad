#pragma once

#include "framework/component.h"
#include "platform/audio/audio_source.h"

namespace game {

struct SoundSetEntry {
  Ref<GameObject> Prefab;
  float StartTime = 0;  // seconds into the clip
  float PlayDelay = 0;  // seconds
  RECORD(Prefab, StartTime, PlayDelay)

  Ref<AudioSource> Source;  // of the instance
  float Volume = 1;         // the authored one
  float Offset = 0;         // seconds, on top of StartTime
};

/// On the turret of a weapon that charges: its sounds, of which one plays at a time.
struct SoundSetSettings : Behaviour, IComponent {
  SoundSetEntry Tail, Shot;  // play together
  SoundSetEntry Charge;      // ends when the weapon is ready
  SoundSetEntry Drain;       // fades with the charge
  FIELDS(Behaviour, Tail, Shot, Charge, Drain)
};
struct SoundSetState : PlainComponent {
  Ref<AudioSource> Current;
  OrderedMap<Ref<AudioSource>, float> Delays, StartTimes;  // seconds
};

struct SoundSet {
  static void SwitchTo(const Ref<AudioSource>& source, SoundSetState& state);         // none: silence
  static void PlayEntry(const Ref<AudioSource>& source, const SoundSetState& state);  // from its start time
  static void StopCurrent(const SoundSetState& state);
};

}  // namespace game
