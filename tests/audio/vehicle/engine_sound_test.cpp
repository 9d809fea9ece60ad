/*
 * Checks how the engine sound is mixed from bands of engine speed, each with one layer for an
 * engine under load and one for an engine without it. Some tests drive a vehicle in a battle,
 * while others create the driver alone and move time with a Runtime. For the latter the order
 * matters: settings are changed first, then Prepare is called, and Begin starts the sound.
 */
#include "audio/vehicle/engine_sound.h"

#include <gtest/gtest.h>

#include "audio/sound_battle.h"
#include "audio/vehicle/engine_sound_driver.h"
#include "audio/vehicle/engine_sound_layers.h"
#include "battle/vehicle/vehicle_state.h"
#include "platform/runtime/runtime.h"
#include "support/expected_errors.h"

using namespace game;

namespace {

/// Returns the current gain of a layer, 0 to 1.
float GainOf(const Ref<EngineSoundLayer>& layer) {
  if (!layer->Source->IsPlaying()) return 0;
  std::array<float, 64> samples;
  samples.fill(1);
  // Sends a constant signal of 1 through the source, so that the result is the gain itself. The
  // last sample is read, since the gain may still change within the buffer.
  PumpSound(layer->Source, samples, 2);
  // A layer can apply its gain to the samples or to the volume of its source, so the product
  // covers both ways.
  return samples.back() * layer->Source->Volume();
}

/// Creates the engine of the game's vehicles without a vehicle.
Ref<EngineSoundDriver> MakeEngine(const std::function<void(EngineSoundDriver&)>& change = {}, bool isOwn = true) {
  Ref<GameObject> hull = GameObject::Create("Hull", [](GameObject& object) { GameSounds::AddToHull(object); });
  Ref<EngineSoundDriver> engine =
      Object::Instantiate(hull->GetComponent<EngineSoundComponent>()->Prefab)->GetComponent<EngineSoundDriver>();
  // Must happen before Prepare, which is expected to put the bands in order and to reject an empty
  // list.
  if (change) change(*engine);
  engine->Prepare(isOwn);
  return engine;
}

TEST(EngineSound, LayersFollowSpeedAndLoadOfAVehicle) {
  test::SoundBattle battle;
  test::BattleVehicle tank = battle.Add({.IsOwn = true});
  const EngineSoundDriver& engine = *tank.Vehicle->GetComponentOf<EngineSoundComponent>().Driver;
  const EngineSoundBand &idle = *engine.Bands[0], &fast = *engine.Bands[2];
  battle.Run(2);
  EXPECT_NEAR(engine.Rpm(), 750, 40);
  EXPECT_NEAR(engine.Volume(), 1, 0.001f);
  EXPECT_GT(GainOf(idle.LayerA), 0.3f);
  EXPECT_GT(GainOf(idle.LayerB), 0.3f);
  EXPECT_EQ(GainOf(fast.LayerA), 0);

  Press(KeyCode::W);
  battle.Run(4.8f);
  EXPECT_GT(engine.Rpm(), 1800);
  // The pitch is the speed relative to 2250 rpm, the centre of the fast band. At 1800 rpm it would
  // be 0.8.
  EXPECT_NEAR(fast.LayerA->Source->Pitch, engine.Rpm() / 2250, 0.01f) << "it sounds as high as it turns";
  EXPECT_GT(GainOf(fast.LayerA), 0.2f);
  EXPECT_EQ(GainOf(idle.LayerA), 0);

  Release(KeyCode::W);
  battle.Run(1);
  EXPECT_LT(engine.Load(), 0.1f);
  // With the key released, the speed has fallen into the middle band and the load is near 0, so
  // just the layer without load remains there.
  EXPECT_EQ(GainOf(engine.Bands[1]->LayerA), 0);
  EXPECT_GT(GainOf(engine.Bands[1]->LayerB), 0.2f);

  tank.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
  battle.Run(2.1f);
  for (const Ref<EngineSoundBand>& band : engine.Bands) EXPECT_FALSE(band->LayerB->Source->IsPlaying());
}

TEST(EngineSound, VehicleKeepsOneEngineSoundWhenItsDriverChanges) {
  test::SoundBattle battle;
  test::BattleVehicle tank = battle.Add({.IsOwn = true});
  const auto sources = [&] {
    battle.Run(5);  // until the stinger for the new vehicle is over
    return Object::FindObjectsOfType<AudioSource>(true).size();
  };
  // Counted after the same wait as at the end, so that short sounds do not disturb the comparison.
  const std::size_t before = sources();
  for (int i = 0; i < 2; ++i) {
    tank.Vehicle->RemoveComponentOf<DriveInputComponent>();
    battle.Frame();
    tank.Vehicle->AddComponentOf<DriveInputComponent>();
    battle.Frame();
  }
  EXPECT_EQ(sources(), before);
  EXPECT_NEAR(tank.Vehicle->GetComponentOf<EngineSoundComponent>().Driver->Volume(), 1, 0.001f) << "it runs";
}

TEST(EngineSound, BandsOverlapWithTheirNeighboursAndCoverTheWobble) {
  Runtime runtime;
  // Swapping the outer bands shows that the driver sorts them by speed: the checks below expect
  // 750, 1500 and 2250 rpm in this order.
  Ref<EngineSoundDriver> engine = MakeEngine([](auto& e) { std::swap(e.Bands[0], e.Bands[2]); });
  const auto& bands = engine->Bands;
  // The lowest band reaches 32 rpm below its centre, enough for a wobble of 30 rpm. Between
  // neighbours 90 % of the distance is covered: the first band ends at 1425 and the second begins
  // at 825.
  EXPECT_NEAR(bands[0]->Low(), 750 - 32, 0.01f);
  EXPECT_NEAR(bands[0]->High(), 750 + 750 * 0.9f, 0.01f);
  EXPECT_NEAR(bands[1]->Low(), 1500 - 750 * 0.9f, 0.01f);
  EXPECT_NEAR(bands[2]->High(), 2250 + 130, 0.01f);
  EXPECT_TRUE(bands[0]->Contains(bands[0]->Low()));
  // The upper end does not belong to the band, while the lower end does.
  EXPECT_FALSE(bands[0]->Contains(bands[0]->High()));

  const EngineSoundLayer &onLoad = *bands[1]->LayerA, &offLoad = *bands[1]->LayerB;
  // If the band reaches from 825 to 2175 rpm, this is the square root of 675 / 1350, about 0.707.
  const float centre = std::sqrt((bands[1]->High() - 1500) / (bands[1]->High() - bands[1]->Low()));
  EXPECT_NEAR(onLoad.BandGain(1500, 0.5f), centre * std::pow(0.5f, 0.25f), 0.001f);
  // The layers share the power of the band. At half load their gains are about 0.595 and 0.383,
  // whose squares add up to 0.5, the square of the band's gain at its centre.
  EXPECT_NEAR(offLoad.BandGain(1500, 0.5f), centre * std::sqrt(1 - std::sqrt(0.5f)), 0.001f);
  EXPECT_FALSE(onLoad.IsActive(0));
  EXPECT_FALSE(offLoad.IsActive(1));

  Ref<EngineSoundDriver> other = MakeEngine({}, false);
  // A load of 0.45 is still fully on the side without load for another vehicle, whereas the own
  // engine mixes both layers at 0.5.
  EXPECT_EQ(other->Bands[1]->LayerA->CrossfadeGain(0.45f), 0) << "a narrow crossfade";
  EXPECT_EQ(other->Bands[1]->LayerB->CrossfadeGain(0.45f), 1);
  EXPECT_NE(other->Bands[1]->LayerA->Source->OutputAudioMixerGroup, onLoad.Source->OutputAudioMixerGroup);
}

TEST(EngineSound, EngineThatIsStoppedWhileStartingStaysSilent) {
  Runtime runtime;
  Ref<EngineSoundDriver> engine = MakeEngine();
  engine->Begin();
  // No frame passes after Begin, so the stop arrives before the start has made any progress.
  engine->BeginStop();
  runtime.Advance(1.5f, 0.1f);
  EXPECT_EQ(engine->Volume(), 0);
  EXPECT_EQ(GainOf(engine->Bands[0]->LayerA), 0);
  runtime.Advance(0.6f, 0.1f);
  EXPECT_FALSE(engine->Enabled());
  EXPECT_FALSE(engine->Bands[0]->LayerA->Source->IsPlaying());
}

TEST(EngineSound, VolumeStrategyPausesTheSourceTwoSecondsAfterTheStop) {
  Runtime runtime;
  Ref<EngineSoundDriver> engine = MakeEngine([](auto& e) { e.OutputStrategyFlag = false; });
  engine->Begin();
  runtime.Advance(1.5f, 0.1f);
  const Ref<EngineSoundLayer>& layer = engine->Bands[0]->LayerB;
  EXPECT_GT(layer->Source->Volume(), 0.2f);
  layer->Stop();
  // Starting again must cancel the pause that Stop has planned, which would otherwise come within
  // the next 3 s.
  layer->Start(1);
  runtime.Advance(3, 0.1f);
  EXPECT_TRUE(layer->Source->IsPlaying()) << "it was wanted again";
  engine->BeginStop();
  // The driver needs about 2 s to stop and the layer waits 2 s more, so the source pauses between
  // 3.9 and 4.2 s.
  runtime.Advance(3.9f, 0.1f);
  EXPECT_TRUE(layer->Source->IsPlaying());
  runtime.Advance(0.3f, 0.1f);
  EXPECT_FALSE(layer->Source->IsPlaying());
}

TEST(EngineSound, SpeedOfASteadyEngineVariesSlightly) {
  Runtime runtime;
  Ref<EngineSoundDriver> engine = MakeEngine([](auto& e) { e.WobbleFrequency = 2; });
  engine->Begin();
  // A target of 0.5 lies midway between 750 and 2250 rpm, which makes 1500 the speed around which
  // the engine varies.
  engine->Target = 0.5f;
  runtime.Advance(6, 0.05f);
  ASSERT_TRUE(engine->Steady());
  float low = engine->Rpm(), high = low;
  // Watches 10 s, so that the slow variation has time to come near both of its extremes.
  for (int i = 0; i < 200; ++i) {
    runtime.Frame(0.05f);
    low = std::min(low, engine->Rpm());
    high = std::max(high, engine->Rpm());
  }
  EXPECT_NEAR(low, 1500 - 30, 8);
  EXPECT_NEAR(high, 1500 + 30, 8);
}

TEST(EngineSound, EngineWithoutRecordingsThrows) {
  Runtime runtime;
  // Three bands with two layers each give 6 errors, since the layers still exist after the list is
  // cleared.
  test::ExpectErrors(6);  // its layers have no band
  EXPECT_THROW(MakeEngine([](auto& e) { e.Bands.clear(); }), InvalidOperationError);
}

}  // namespace
