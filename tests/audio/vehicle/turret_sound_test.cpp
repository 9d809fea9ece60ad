#include "audio/vehicle/turret_sound.h"

#include <gtest/gtest.h>

#include "audio/sound_battle.h"
#include "battle/vehicle/vehicle_state.h"

using namespace game;
using test::IsHeard;
using test::SoundBattle;

TEST(TurretSound, ATurretStartsRunsAndStops) {
  SoundBattle battle;
  test::BattleVehicle tank = battle.Add({.IsOwn = true});
  Press(KeyCode::X);
  battle.Run(0.3f);
  EXPECT_TRUE(IsHeard("TurretStart"));
  battle.Run(0.4f);
  EXPECT_FALSE(IsHeard("TurretStart"));
  EXPECT_TRUE(IsHeard("TurretLoop"));
  Release(KeyCode::X);
  battle.Run(0.2f);
  EXPECT_FALSE(IsHeard("TurretLoop"));
  EXPECT_TRUE(IsHeard("TurretStop"));

  Press(KeyCode::X);
  battle.Run(0.1f);
  tank.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
  battle.Run(0.6f);
  EXPECT_FALSE(IsHeard("TurretLoop")) << "also when its start was cut short";
}

TEST(TurretSound, ATurretThatComesLaterIsHeardToo) {
  SoundBattle battle;
  test::BattleVehicle tank = battle.Add({.IsOwn = true});
  battle.Engine().DeleteEntity(*tank.Weapon);
  battle.AddGun(*tank.Vehicle);
  battle.Run(0.1f);
  Press(KeyCode::X);
  battle.Run(0.3f);
  EXPECT_TRUE(IsHeard("TurretStart"));
}
