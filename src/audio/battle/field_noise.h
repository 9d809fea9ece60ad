#pragma once

#include "audio/players/sound_slot.h"
#include "framework/component.h"

namespace game {

/// On the prefab for the distant noise of a battlefield.
struct FieldNoise : Behaviour, IComponent {
  Ref<SoundPlayer> Calm;               // before the first score
  Ref<PlayerSlot> OtherSide, OwnSide;  // when this side has scored last
  FIELDS(Behaviour, Calm, OtherSide, OwnSide)
};
/// On the entity with the battle's mixer: the noise that each map gets.
struct FieldNoiseSettings : PlainComponent {
  Ref<FieldNoise> Prefab;
  FIELDS(PlainComponent, Prefab)
};

// On the map.

/// Plays one of several sounds at a time.
struct SoundSwitch : PlainComponent {
  Ref<SoundPlayer> Current;
  bool HasCurrent = false;  // the current sound was started
  bool Finished = false;    // no other sound can start
  FIELDS(PlainComponent, Current, HasCurrent, Finished)

  void SwitchTo(const Ref<SoundPlayer>& player);
  void StartCurrent();
  void Finish();
};
struct FieldNoiseComponent : PlainComponent {
  Ref<FieldNoise> Noise;
  FIELDS(PlainComponent, Noise)
};

}  // namespace game
