#pragma once

#include "audio/players/sound_slot.h"
#include "framework/component.h"
#include "framework/event.h"

namespace game {

// On turrets: sounds that play in certain states of a weapon.

// A weapon with continuous fire: one loop while it rests, another while it fires.
struct IdleLoopSlot : SoundSlot, IComponent {
  FIELDS(SoundSlot)
};
struct FiringLoopSlot : SoundSlot, IComponent {
  FIELDS(SoundSlot)
};
// A weapon with continuous fire that is silent while it rests: a start sound, and the loop that follows it.
struct SpinUpSlot : PlayerSlot, IComponent {
  FIELDS(PlayerSlot)
};
struct SpinLoopSlot : PlayerSlot, IComponent {
  FIELDS(PlayerSlot)
};

struct SightLoopSlot : SoundSlot, IComponent {  // while the player looks through the sight
  FIELDS(SoundSlot)
};
struct TargetLoopSlot : PlayerSlot, IComponent {  // while the weapon has a target
  FIELDS(PlayerSlot)
};
struct HoldLoopSlot : PlayerSlot, IComponent {  // while the trigger is held for a shot
  FIELDS(PlayerSlot)
};
struct FullChargeSlot : PlayerSlot, IComponent {  // while the weapon's owner has a full charge
  FIELDS(PlayerSlot)
};

/// The four sounds of a sight: when it begins to open, when it is open, when it closes, and for a shot.
struct QuartetSoundPrefabs : Behaviour {
  Ref<GameObject> Sound1, Sound2, Sound3, Sound4;
  FIELDS(Behaviour, Sound1, Sound2, Sound3, Sound4)
};
struct QuartetSoundSettings : Behaviour, IComponent {
  Ref<Object> Prefabs;  // a game object with QuartetSoundPrefabs
  FIELDS(Behaviour, Prefabs)
};
struct QuartetSoundComponent : PlainComponent {
  Ref<GameObject> Root;
  Ref<AudioSource> Source1, Source2, Source3, Source4;
  FIELDS(PlainComponent, Root, Source1, Source2, Source3, Source4)
};
/// To a weapon that is being removed: its sounds can play to their ends.
struct SoundsReleasedEvent : EcsEvent {};

/// On a module: the sound of its activation. The pool of effects creates it.
struct PooledSoundSettings : Behaviour, IComponent {
  Ref<AudioSource> Prefab;
  FIELDS(Behaviour, Prefab)
};

}  // namespace game
