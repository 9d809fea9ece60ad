#pragma once

#include "audio/players/sound_slot.h"
#include "framework/component.h"

namespace game {

/// On the prefab of a battlefield's far noise.
struct FieldNoise : Behaviour, IComponent {
  Ref<SoundPlayer> Calm;               // before anybody has scored
  Ref<PlayerSlot> OtherSide, OwnSide;  // scored last
  FIELDS(Behaviour, Calm, OtherSide, OwnSide)
};
/// Beside the battle's mixer.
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

}  // namespace game
