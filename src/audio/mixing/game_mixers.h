#pragma once

#include "framework/component.h"
#include "platform/audio/audio_mixer.h"

namespace game {

/// The game's mixers, and the groups that sources belong to.
struct AudioMixerSet : PlainComponent {
  Ref<AudioMixer> MixerA;  // the battle
  Ref<AudioMixer> MixerB;  // the music
  Ref<AudioMixer> MixerC;  // the interface: buttons, windows, signals
  FIELDS(PlainComponent, MixerA, MixerB, MixerC)
};

struct GameMixers {
  Ref<AudioMixer> Battle = Make("Battle"), Menu = Make("Menu"), Interface = Make("Interface");
  Ref<AudioMixerGroup> BattleSounds, OwnVehicle;  // heard from where they stand
  Ref<AudioMixerGroup> Surroundings, Music, MenuSounds, InterfaceSounds;

  GameMixers();

  static GameMixers& Get();

 private:
  static Ref<AudioMixer> Make(std::string name);
};

/// A mixer of the scene, the states that it can take on, and the short sounds that come with some of them.
struct SceneMixerSettings : PlainComponent {
  Ref<AudioMixer> Mixer;
  std::vector<Ref<AudioMixerSnapshot>> Snapshots;
  Ref<GameObject> FirstStinger, SecondStinger;
  FIELDS(PlainComponent, Mixer, Snapshots, FirstStinger, SecondStinger)

  void TransitionTo(int snapshot, float seconds) const;
};

}  // namespace game
