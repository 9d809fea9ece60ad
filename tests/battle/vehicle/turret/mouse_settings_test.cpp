/*
 * Checks that the player's mouse settings reach the aiming settings on the same options entity as
 * soon as they are added.
 */
#include "battle/vehicle/turret/mouse_settings.h"

#include <gtest/gtest.h>

#include "battle/vehicle/turret/turret.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleWorld;

TEST(MouseSettings, AimingUsesThePlayersMouseSettings) {
  BattleWorld world;
  world.Options().AddComponentOf<MouseControlSettings>([](MouseControlSettings& chosen) {
    chosen.UseMouse = false;
    chosen.Invert = true;
    chosen.Sensitivity = 2;
  });
  const auto& aim = world.Options().GetComponentOf<MouseAimSettingsComponent>();
  EXPECT_FALSE(aim.MouseAimEnabled);
  EXPECT_FALSE(aim.MouseAimActive);
  EXPECT_TRUE(aim.Invert);
  // The chosen 2 arrives as 3, so sensitivity is converted and not copied.
  EXPECT_EQ(aim.Sensitivity, 3);
}
