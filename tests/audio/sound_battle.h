#pragma once

#include "audio/prefabs/game_sounds.h"
#include "framework/install.h"
#include "platform/audio/testing.h"
#include "platform/machine/testing.h"
#include "support/battle_world.h"

namespace test {

/// A battle with all sounds of the game, on level ground.
struct SoundBattle : BattleWorld {
  SoundBattle()
      : BattleWorld([](game::IEngineService& engine) {
          game::Installers::Run("AudioInstaller.Install", engine);
          game::Installers::Run("GameSceneSetup.RegisterSystems", engine);
        }) {
    game::GameSounds::CreateEntities();
    LevelGround();
  }
};

/// Returns the clips of all sources that are playing.
inline std::multiset<std::string> PlayingClips() {
  std::multiset<std::string> clips;
  for (const auto& source : platform::Object::FindObjectsOfType<platform::AudioSource>()) {
    if (source->IsPlaying() && source->Clip) clips.insert(source->Clip->Name());
  }
  return clips;
}
inline bool IsHeard(const std::string& clip) { return PlayingClips().contains(clip); }

/// Returns the source that plays a clip or played it last.
inline platform::Ref<platform::AudioSource> SourceOf(const std::string& clip) {
  for (const auto& source : platform::Object::FindObjectsOfType<platform::AudioSource>()) {
    if (source->Clip && source->Clip->Name() == clip) return source;
  }
  return {};
}

}  // namespace test
