/*
 * Checks that a list of named values makes one entity for each value, in the order of the list,
 * and deletes these entities together with its own.
 */
#include "extras/battle/world/named_values.h"

#include <gtest/gtest.h>

#include "model/battle/value_components.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleWorld;

TEST(NamedValues, EachNamedValueHasAnEntityWhileTheListExists) {
  BattleWorld world;
  IEntity& list = world.Engine().CreateEntity("Thing");
  NamedValuesComponent& values =
      list.AddComponentOf<NamedValuesComponent>([](auto& made) { made.Values = {{"wind", 3.5f}, {"fog", 0.25f}}; });
  ASSERT_EQ(values.Entities.size(), 2);
  // Shared ownership keeps the object in memory, so that IsAlive() can still be asked after the
  // list has been deleted.
  std::shared_ptr<IEntity> fog = values.Entities[1];
  EXPECT_EQ(fog->GetComponentOf<ValueNameComponent>().Name, "fog");
  EXPECT_EQ(fog->GetComponentOf<FloatValueComponent>().Value, 0.25f);
  world.Engine().DeleteEntity(list);
  EXPECT_FALSE(fog->IsAlive());
}
