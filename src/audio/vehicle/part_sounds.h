#pragma once

#include "audio/players/sound_slot.h"
#include "framework/component.h"
#include "platform/audio/audio_source.h"

namespace game {

/// On a model: a sound at several places. Shots of the weapon restart it.
struct PartSoundPoints : Behaviour, IComponent {
  Ref<GameObject> Prefab;
  FIELDS(Behaviour, Prefab)
  std::vector<Ref<AudioSource>> Sources;
};
struct SoundPointList : Behaviour, IComponent {
  std::vector<Ref<Transform>> Points;
  FIELDS(Behaviour, Points)
};
struct PartSoundsReady : PlainComponent {};  // the sounds were created
/// Index of the sound that the next shot restarts.
struct SoundIndex : Behaviour, IComponent {
  int Index = 0;
  FIELDS(Behaviour, Index)
};

/// A `PlayerSlot` that knows the length of its sound.
class SoundPlayerHandle : public PlayerSlot {
 public:
  FIELDS(PlayerSlot)
  float ClipLength() const { return Source->Clip->Length; }  // seconds
};
/// On a model: the sound of its entity.
struct SoundPlayerComponent : Behaviour, IComponent {
  Ref<SoundPlayer> Player;
  FIELDS(Behaviour, Player)
};

}  // namespace game
