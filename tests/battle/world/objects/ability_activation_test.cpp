#include "battle/world/objects/ability_activation.h"

#include <gtest/gtest.h>

#include "battle/weapons/firing/trigger_test.h"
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
  world.Run(0.4f);
  EXPECT_EQ(TriggerLogSystem::Take(), "");
  world.Run(0.2f);
  EXPECT_EQ(TriggerLogSystem::Take(), "D");
}
