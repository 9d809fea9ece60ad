#pragma once

#include "audio/players/sound_slot.h"
#include "framework/component.h"

namespace game {

/// The events of a vehicle that have a sound.
enum class VehicleSound : std::int32_t { Appear, Start, Damage, Ghost, Solid, Halt, Explode, Land };
NAMES(VehicleSound, Appear, Start, Damage, Ghost, Solid, Halt, Explode, Land)

/// On a vehicle's model: the sounds of its events.
struct VehicleVoice : Behaviour, IComponent {
  std::array<Ref<SoundSlot>, 8> Slots;  // indexed by VehicleSound
  FIELDS(Behaviour, Slots)

  const Ref<SoundSlot>& operator[](VehicleSound sound) const { return Slots[static_cast<int>(sound)]; }
};

/// On the prefab of a sound: its groups for the player's own vehicle and for other vehicles.
struct MixerGroupPair : Behaviour {
  Ref<AudioMixerGroup> Primary, Secondary;
  FIELDS(Behaviour, Primary, Secondary)
};

}  // namespace game
