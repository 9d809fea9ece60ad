/*
 * Creates the mixers for battle, menu and interface, and gives each group of sounds its mixer and
 * the name of the parameter that sets its volume. Scene mixers change between their snapshots
 * through TransitionTo.
 */
#include "audio/mixing/game_mixers.h"

#include "audio/mixing/volume_settings.h"

namespace game {

static PerRun<GameMixers> mixers;

// The default member initializers have made the three mixers before this body runs, so the groups
// can refer to them.
GameMixers::GameMixers() {
  auto group = [](const Ref<AudioMixer>& mixer, std::string_view volume, bool isPlaced = false) {
    Ref<AudioMixerGroup> made = New<AudioMixerGroup>(mixer);
    made->VolumeParameter = volume;
    made->IsPlaced = isPlaced;
    return made;
  };
  using Settings = AudioVolumeSettings;
  BattleSounds = group(Battle, Settings::ParameterA, true);
  OwnVehicle = group(Battle, Settings::ParameterA, true);
  Surroundings = group(Battle, Settings::ParameterA);
  Music = group(Menu, Settings::ParameterC);
  MenuSounds = group(Interface, Settings::ParameterA);  // not the menu's mixer, because some screens muffle it
  InterfaceSounds = group(Interface, Settings::ParameterA);
}

GameMixers& GameMixers::Get() { return mixers; }
Ref<AudioMixer> GameMixers::Make(std::string name) {
  Ref<AudioMixer> mixer = New<AudioMixer>();
  mixer->SetName(std::move(name));
  return mixer;
}

void SceneMixerSettings::TransitionTo(int snapshot, float seconds) const {
  // The single weight of 1 belongs to the single snapshot, which is therefore heard alone.
  Mixer->TransitionToSnapshots({At(Snapshots, snapshot)}, {1}, seconds);
}

}  // namespace game
