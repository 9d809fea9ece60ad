/*
 * Checks single sounds that play at a point in the world: a weapon's shot and trigger click, and
 * the sounds of a destroyed vehicle. The tests press keys or add components, then look for the
 * clip, the position of its source or the recorded play calls.
 */
#include "audio/weapons/point_sound.h"

#include <gtest/gtest.h>

#include "audio/sound_battle.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_states.h"
#include "battle/weapons/weapon_settings.h"

using namespace game;
using test::IsHeard;
using test::SoundBattle;
using test::SourceOf;

TEST(PointSound, WeaponPlaysAShotAtTheMuzzleAndAClickWhileCoolingDown) {
  SoundBattle battle;
  test::BattleVehicle tank = battle.Add({.IsOwn = true});
  tank.Weapon->AddComponentOf<ShotCooldownSettings>([](auto& cooldown) { cooldown.Seconds = 1; });
  tank.Weapon->AddComponentOf<BarrelShotSettings>([](auto& aim) { aim.Range = 100; });
  battle.Run(0.5f);
  Press(KeyCode::Space);
  battle.Frame();
  Release(KeyCode::Space);
  ASSERT_TRUE(IsHeard("Shot"));
  EXPECT_FALSE(IsHeard("TriggerClick"));
  EXPECT_NEAR(SourceOf("Shot")->GetTransform()->Position().Z, 4, 0.2f);

  // Only about 0.3 s of the 1 s cooldown has passed, so this press can't fire and clicks instead.
  battle.Run(0.3f);
  Press(KeyCode::Space);
  battle.Frame();
  Release(KeyCode::Space);
  EXPECT_TRUE(IsHeard("TriggerClick"));
  battle.Run(1.3f);
  EXPECT_FALSE(SourceOf("Shot")) << "0.3 s after its clip";
}

TEST(PointSound, BlockedWeaponClicksIfItsTriggerIsHeldForEachShot) {
  SoundBattle battle;
  test::BattleVehicle tank = battle.Add({.IsOwn = true});
  tank.Weapon->AddComponentOf<HoldLevels>([](auto& hold) { hold.Level = 1, hold.HoldNeeded = 5; });
  battle.Run(0.5f);
  const auto clicks = [&] {
    Press(KeyCode::Space);
    battle.Frame();
    Release(KeyCode::Space);
    battle.Frame();
    return IsHeard("TriggerClick");
  };
  // The same press makes no sound before the weapon is blocked, which ties the click below to the
  // block and not to the unfinished hold.
  EXPECT_FALSE(clicks());
  tank.Weapon->AddComponentOf<FireBlocked>();
  EXPECT_TRUE(clicks());
}

TEST(PointSound, SoundOfADestroyedVehiclePlaysToItsEnd) {
  SoundBattle battle;
  test::BattleVehicle tank = battle.Add({.Position = {7, 0, 0}});
  tank.Vehicle->AddComponentOf<DestroyedComponent>();
  ASSERT_TRUE(IsHeard("VehicleDeath"));
  EXPECT_NEAR(SourceOf("VehicleDeath")->GetTransform()->Position().X, 7, 0.1f);
  EXPECT_TRUE(IsHeard("VehicleExplode"));
  battle.Run(2.9f);
  EXPECT_FALSE(SourceOf("VehicleDeath"));
}

TEST(PointSound, WreckThatWasThereBeforeThePlayerIsSilent) {
  SoundBattle battle;
  battle.Add({.IsEnabled = false, .Extras = [](IEntity& vehicle) { vehicle.AddComponentOf<DestroyedComponent>(); }});
  // Searches the recorded calls instead of the current sounds, so a sound that began and has
  // already ended would be noticed too.
  for (const SoundCall& call : SoundCalls()) {
    if (call.What == SoundCall::Play) EXPECT_NE(call.Source->Clip->Name(), "VehicleDeath");
  }
}
