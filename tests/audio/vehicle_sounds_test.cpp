/*
 * Checks that the engine layers follow speed and load while a vehicle idles, accelerates, coasts
 * and finally loses control. The vehicle drives in a battle with the audio systems installed, and
 * the test compares the driver's values with the gain that each layer gives to its samples. The
 * phases build on each other, so their order and durations matter.
 */
#include <gtest/gtest.h>

#include "audio/contact_sounds.h"
#include "audio/engine_sound.h"
#include "audio/engine_sound_driver.h"
#include "audio/engine_sound_layers.h"
#include "audio/game_sounds.h"
#include "audio/sound_player.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/install.h"
#include "platform/audio/testing.h"
#include "platform/machine/testing.h"
#include "support/battle_world.h"

namespace {

using namespace game;

/// A battle with all sounds of the game.
struct SoundBattle : test::BattleWorld {
  // The base class receives the function that installs the systems. The sound entities and the
  // ground are added afterwards, when the base has been constructed.
  SoundBattle()
      : BattleWorld([](IEngineService& engine) {
          Installers::Run("AudioInstaller.Install", engine);
          Installers::Run("GameSceneSetup.RegisterSystems", engine);
        }) {
    GameSounds::CreateEntities();
    LevelGround();
  }
};

/// The clip of every sound that plays on or below the object.
std::set<std::string> Playing(const Ref<GameObject>& object) {
  std::set<std::string> clips;
  for (const Ref<AudioSource>& source : object->GetComponentsInChildren<AudioSource>()) {
    if (source->IsPlaying() && source->Clip) clips.insert(source->Clip->Name());
  }
  return clips;
}

/// How much of a layer is heard now, 0 to 1.
float GainOf(const Ref<EngineSoundLayer>& layer) {
  // A source that does not play counts as silent, whatever gain it would apply.
  if (!layer->Source->IsPlaying()) return 0;
  std::array<float, 64> samples;
  samples.fill(1);
  // The buffer holds ones, so the samples that come back are the gain. The volume of the source is
  // not included.
  PumpSound(layer->Source, samples, 2);
  return samples.back();
}

TEST(EngineSound, LayersFollowSpeedAndLoad) {
  SoundBattle battle;
  test::BattleVehicle tank = battle.Add({.IsOwn = true});
  const EngineSoundDriver& engine = *tank.Vehicle->GetComponentOf<EngineSoundComponent>().Driver;
  const EngineSoundBand &idle = *engine.Bands[0], &fast = *engine.Bands[2];
  battle.Run(2);
  EXPECT_NEAR(engine.Rpm(), 700, 40);
  EXPECT_NEAR(engine.Volume(), 1, 0.001f);
  // At idle both layers of the lowest band are heard together, while the fast band is silent.
  EXPECT_GT(GainOf(idle.LayerA), 0.3f);
  EXPECT_GT(GainOf(idle.LayerB), 0.3f);
  EXPECT_EQ(GainOf(fast.LayerA), 0);

  Press(KeyCode::W);
  battle.Run(0.8f);
  EXPECT_GT(engine.Load(), 0.9f);
  EXPECT_GT(engine.Rpm(), 800);
  // After 0.8 s the speed may lie in the first or the second band, so the band is chosen by the
  // measured speed, with 1100 rpm as the border.
  EXPECT_GT(GainOf(engine.Bands[engine.Rpm() < 1100 ? 0 : 1]->LayerA), 0.2f);

  battle.Run(4);
  EXPECT_GT(engine.Rpm(), 1900);
  EXPECT_GT(GainOf(fast.LayerA), 0.2f);
  // The idle band must be left completely at this speed and not just become quieter.
  EXPECT_EQ(GainOf(idle.LayerA), 0);

  Release(KeyCode::W);
  battle.Run(1);
  EXPECT_LT(engine.Load(), 0.1f);
  EXPECT_EQ(GainOf(engine.Bands[1]->LayerA), 0);
  // The middle band now sounds through its layer without load, because the engine slows down with
  // the key released.
  EXPECT_GT(GainOf(engine.Bands[1]->LayerB), 0.2f);

  tank.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
  // Long enough for the engine to fade out and for its sources to stop, so silence alone is not
  // accepted.
  battle.Run(2.1f);
  for (const Ref<EngineSoundBand>& band : engine.Bands) EXPECT_FALSE(band->LayerB->Source->IsPlaying());
}

}  // namespace
