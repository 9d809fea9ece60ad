#include "audio/mixing/game_mixers.h"

namespace game {

static PerRun<GameMixers> mixers;

GameMixers& GameMixers::Get() { return mixers; }
Ref<AudioMixer> GameMixers::Make(std::string name) {
  Ref<AudioMixer> mixer = New<AudioMixer>();
  mixer->SetName(std::move(name));
  return mixer;
}

void SceneMixerSettings::TransitionTo(int snapshot, float seconds) const {
  Mixer->TransitionToSnapshots({At(Snapshots, snapshot)}, {1}, seconds);
}

}  // namespace game
