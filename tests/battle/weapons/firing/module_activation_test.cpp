/*
 * Activates modules that belong to a vehicle by their own key or the fire key, and reads the log
 * of what they triggered. A module is an entity joined to the vehicle's group, which ties it to
 * the player. Taking the log also empties it, so each check covers only the time since the last
 * one.
 */
#include "battle/weapons/firing/module_activation.h"

#include <gtest/gtest.h>

#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/firing/trigger_test.h"
#include "battle/world/objects/deploy_placement.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "platform/machine/testing.h"

using namespace game;

namespace {

using ModuleActivationTest = FireInputTest;

}  // namespace

TEST_F(ModuleActivationTest, ModulesActImmediatelyAndAgainAfterTheirDelay) {
  IEntity& module = world.Engine().CreateEntity("Module");
  module.JoinGroup<VehicleGroupComponent>(*own.Vehicle);
  module.AddComponentOf<ActivationDelay>([](auto& settings) { settings.Delay = 0.5f; });
  const Ref<GameObject> object = GameObject::Create("Module");
  module.AddComponent(std::make_shared<SpawnedRootComponent>(object));
  Press(KeyCode::F);
  EXPECT_EQ(LogOfFrame(), "AP");
  Release(KeyCode::F);
  world.Run(0.4f);
  EXPECT_EQ(TriggerLogSystem::Take(), "");
  // The delay has about 0.1 s left here. It must still run out and be logged, although the object
  // of the module no longer exists.
  Object::DestroyImmediate(object);  // as a mine that has exploded
  world.Run(0.2f);
  EXPECT_EQ(TriggerLogSystem::Take(), "D");
}

TEST_F(ModuleActivationTest, EachPressOfTheFireKeyActivatesAnAvailableModule) {
  IEntity& module = world.Engine().CreateEntity("Module");
  module.JoinGroup<VehicleGroupComponent>(*own.Vehicle);
  module.AddComponentOf<ActivationDelay>();
  module.AddComponentOf<DeployProgress>();
  DeployPlacement::MarkAvailable(module);
  // Throws away what the setup logged, so the count below covers the key presses only.
  TriggerLogSystem::Take();
  for (int hold = 1; hold <= 3; ++hold) {
    // The first two presses find the module available and the third does not, so two activations
    // are expected from three presses.
    if (hold == 3) DeployPlacement::MarkUnavailable(module);
    Press(KeyCode::Space);
    world.Run(0.1f);
    Release(KeyCode::Space);
    world.Run(0.1f);
  }
  EXPECT_EQ(std::ranges::count(TriggerLogSystem::Take(), 'A'), 2) << "the third time it was not available";

  DeployPlacement::MarkAvailable(module);
  Press(KeyCode::Space);
  world.Run(0.1f);
  EXPECT_TRUE(module.HasComponentOf<TriggerFiringState>());
  // The key is still down, so the firing state can end only through the loss of the drive input.
  // No frame runs before the check, so it must end at once.
  own.Vehicle->RemoveComponentOf<DriveInputComponent>();
  EXPECT_FALSE(module.HasComponentOf<TriggerFiringState>()) << "the vehicle has no driver any more";
}

TEST_F(ModuleActivationTest, ModulesOfOtherPlayersIgnoreTheFireKey) {
  const test::BattleVehicle other = world.Add({.Position = {20, 0, 0}});
  IEntity& module = world.Engine().CreateEntity("Module");
  module.JoinGroup<VehicleGroupComponent>(*other.Vehicle);
  module.AddComponentOf<DeployProgress>();
  // The state is set by hand while the fire key is up. If this player's key controlled the module,
  // the released key would end the state within these frames.
  TriggerState::EnterFiring(module);
  world.Run(0.1f);
  EXPECT_TRUE(module.HasComponentOf<TriggerFiringState>());
}
