/*
 * Presses and releases keys against abilities of the player's vehicle and of another one, and
 * reads the outcome from a log of trigger events or from the firing state. Taking the log empties
 * it, so a check sees what happened since the one before.
 */
#include "battle/world/objects/ability_activation.h"

#include <gtest/gtest.h>

#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/firing/trigger_test.h"
#include "battle/world/objects/deploy_placement.h"
#include "model/groups.h"
#include "platform/machine/testing.h"

using namespace game;

namespace {

using AbilityActivationTest = FireInputTest;

}  // namespace

TEST_F(AbilityActivationTest, AbilitiesActAtOnceAndOnceMoreAfterTheirDelay) {
  IEntity& ability = world.Engine().CreateEntity("Ability");
  ability.JoinGroup<VehicleGroupComponent>(*own.Vehicle);
  ability.AddComponentOf<ActivationDelay>([](auto& settings) { settings.Delay = 0.5f; });
  Press(KeyCode::F);
  EXPECT_EQ(LogOfFrame(), "AP");
  Release(KeyCode::F);
  // The key is already up, yet the delay of 0.5 s runs on: nothing at 0.4 s, the delayed action by
  // 0.6 s.
  world.Run(0.4f);
  EXPECT_EQ(TriggerLogSystem::Take(), "");
  world.Run(0.2f);
  EXPECT_EQ(TriggerLogSystem::Take(), "D");
}

TEST_F(AbilityActivationTest, HoldingTheFireKeySetsAnAbilityOffEachTime) {
  IEntity& ability = world.Engine().CreateEntity("Ability");
  ability.JoinGroup<VehicleGroupComponent>(*own.Vehicle);
  ability.AddComponentOf<ActivationDelay>();
  ability.AddComponentOf<DeployProgress>();
  DeployPlacement::MarkAvailable(ability);
  // Drops anything logged during the set-up, so that the count below covers the three holds alone.
  TriggerLogSystem::Take();
  for (int hold = 1; hold <= 3; ++hold) {
    if (hold == 3) DeployPlacement::MarkUnavailable(ability);
    Press(KeyCode::Space);
    world.Run(0.1f);
    Release(KeyCode::Space);
    world.Run(0.1f);
  }
  EXPECT_EQ(std::ranges::count(TriggerLogSystem::Take(), 'A'), 2) << "the third time it was not available";

  DeployPlacement::MarkAvailable(ability);
  Press(KeyCode::Space);
  world.Run(0.1f);
  EXPECT_TRUE(ability.HasComponentOf<TriggerFiringState>());
  // Space is still down here, so it is the loss of the driver that ends the firing.
  own.Vehicle->RemoveComponentOf<DriveInputComponent>();
  EXPECT_FALSE(ability.HasComponentOf<TriggerFiringState>()) << "nobody drives any more";
}

TEST_F(AbilityActivationTest, OnlyWhoHoldsAnAbilityLetsItGo) {
  const test::BattleVehicle other = world.Add({.Position = {20, 0, 0}});
  IEntity& ability = world.Engine().CreateEntity("Ability");
  ability.JoinGroup<VehicleGroupComponent>(*other.Vehicle);
  ability.AddComponentOf<DeployProgress>();
  // No key is down, and the state stays nevertheless, because the ability belongs to the other
  // vehicle.
  TriggerState::EnterFiring(ability);
  world.Run(0.1f);
  EXPECT_TRUE(ability.HasComponentOf<TriggerFiringState>());
}
