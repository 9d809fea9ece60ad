/*
 * Checks the sounds of a vehicle that touches something: crashes into a wall or another vehicle,
 * and rolling over the ground. The tests push the body or hold W, step the battle through time and
 * then read the state and volume of the sources.
 */
#include "audio/vehicle/contact_sounds.h"

#include <gmock/gmock.h>

#include "audio/sound_battle.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/world/effects/surface_effects.h"

using namespace game;
using test::IsHeard;
using test::SoundBattle;
using test::SourceOf;

TEST(ContactSounds, FasterCrashesIntoAWallAreLouder) {
  auto crash = [](float speed) {
    SoundBattle battle;
    battle.Ground({0, 2, 30}, {40, 4, 2});
    test::BattleVehicle tank = battle.Add({.Position = {0, 0, 22}, .IsOwn = true});
    // Holding W keeps the tank from slowing down by itself. The loop below takes a drop to half
    // the speed as the crash, so an early loss of speed would end it before the wall.
    Press(KeyCode::W);
    tank.Body().SetVelocity({0, 0, speed});
    while (tank.Speed() > speed / 2) battle.Frame();
    return IsHeard("Crash") ? SourceOf("Crash")->Volume() : 0;
  };
  const float hard = crash(11);
  EXPECT_GT(hard, 0.4f);
  EXPECT_LT(hard, 1);
  const float light = crash(6);
  EXPECT_GT(light, 0);
  EXPECT_LT(light, hard - 0.1f);
}

TEST(ContactSounds, CrashIntoAVehicleIsHeardWhereverItIsHit) {
  // Collects the cases without a sound, so that one run reports each failing combination of offset
  // and heading instead of stopping at the first.
  std::vector<std::string> silent;
  for (const float side : {-1.2f, -0.6f, 0.0f, 0.6f, 1.2f}) {
    for (const float heading : {0.0f, 40.0f, 90.0f, 130.0f}) {
      SoundBattle battle;
      battle.Add({.Position = {side, 0, 12}, .Heading = heading, .Side = 2});
      const test::BattleVehicle own = battle.Add({.IsOwn = true});
      Press(KeyCode::W);
      own.Body().SetVelocity({0, 0, 11});
      // Watches the player of the own vehicle, so that a sound made by the other vehicle cannot
      // pass for it.
      const AudioSource& crash = *own.Vehicle->GetComponentOf<VehicleSoundPlayers>().Impact->Source;
      for (int i = 0; i < 90 && !crash.IsPlaying(); ++i) battle.Frame();
      if (!crash.IsPlaying()) silent.push_back(FormatText("{0} m, {1}°", side, heading));
    }
  }
  EXPECT_THAT(silent, testing::IsEmpty());
}

TEST(ContactSounds, RollingSoundDependsOnGroundAndSpeed) {
  SoundBattle battle;
  const Ref<SurfaceEffectTable> oldMap = GameObject::Create("Surfaces")->AddComponent<SurfaceEffectTable>();
  test::BattleVehicle tank = battle.Add({.IsOwn = true});
  // The table is replaced after the vehicle exists, so the rolling sound must not hold on to the
  // one it met first. Immediate destruction ensures that the old table is gone before the new one
  // is created.
  Object::DestroyImmediate(oldMap->GetGameObject());
  Ref<SurfaceEffectVariant> soft = GameObject::Create("Soft")->AddComponent<SurfaceEffectVariant>();
  soft->Kind = 5;
  GameObject::Create("Surfaces")->AddComponent<SurfaceEffectTable>()->Default = soft;
  const VehicleSoundPlayers& sounds = tank.Vehicle->GetComponentOf<VehicleSoundPlayers>();
  Press(KeyCode::W);
  battle.Run(1);
  const float slow = sounds.SecondLoop->Source->Volume();
  EXPECT_GT(slow, 0.05f);
  battle.Run(1);
  // The tank is still gaining speed in the second second, so the same loop must have become
  // louder.
  EXPECT_GT(sounds.SecondLoop->Source->Volume(), slow);
  EXPECT_FALSE(IsHeard("RollHard"));

  tank.Vehicle->AddComponentOf<DestroyedComponent>();
  battle.Run(0.5f);
  EXPECT_FALSE(IsHeard("RollSoft"));
}
