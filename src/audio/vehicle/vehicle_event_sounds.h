#pragma once

#include "audio/players/sound_slot.h"
#include "framework/component.h"

namespace game {

/// What happens to a vehicle can be heard.
enum class VehicleSound : std::int32_t { Appear, Start, Damage, Ghost, Solid, Halt, Explode, Land };
NAMES(VehicleSound, Appear, Start, Damage, Ghost, Solid, Halt, Explode, Land)

/// On a vehicle's model.
struct VehicleVoice : Behaviour, IComponent {
  std::array<Ref<SoundSlot>, 8> Slots;  // by VehicleSound
  FIELDS(Behaviour, Slots)

  const Ref<SoundSlot>& operator[](VehicleSound sound) const { return Slots[static_cast<int>(sound)]; }
};

/// On a sound's prefab: where it belongs, in the mix of one's own vehicle and in that of the others.
struct MixerGroupPair : Behaviour {
  Ref<AudioMixerGroup> Primary, Secondary;
  FIELDS(Behaviour, Primary, Secondary)
};

}  // namespace game
