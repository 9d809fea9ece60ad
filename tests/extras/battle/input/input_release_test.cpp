/*
 * Checks what becomes of a held key when a vehicle loses control. Space is pressed once and not
 * let go, so both rounds of the loop work with the same key press.
 */
#include "extras/battle/input/input_release.h"

#include <gtest/gtest.h>

#include "battle/input/action_names.h"
#include "battle/input/input_service.h"
#include "battle/vehicle/vehicle_state.h"
#include "platform/machine/testing.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleVehicle;
using test::BattleWorld;

TEST(InputRelease, HeldKeysCountAgainForTheNextVehicle) {
  BattleWorld world;
  BattleVehicle own = world.Add({.IsOwn = true});
  KeepKeysComponent& keys = own.Vehicle->AddComponentOf<KeepKeysComponent>();
  Press(KeyCode::Space);
  world.Frame();
  // One active key in the list is enough for a false result.
  EXPECT_FALSE(InputRelease::NoKeyActive({KeyCode::A, KeyCode::Space}));
  EXPECT_TRUE(InputRelease::NoKeyActive({KeyCode::A}));
  for (bool isKept : {true, false}) {
    // The round that keeps the keys comes first, while Fire is still held; the second round then
    // releases it.
    keys.Keep = isKept;
    own.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
    EXPECT_EQ(Injected<IInputService>()->IsActionHeld(WeaponActions::Fire), isKept);
    own.Vehicle->AddComponentOf<ControlEnabledComponent>();
  }
}
