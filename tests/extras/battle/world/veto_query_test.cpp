/*
 * Asks the same query twice in one world, with a handler whose answer the test changes in between.
 */
#include "extras/battle/world/veto_query.h"

#include <gtest/gtest.h>

#include "framework/system.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleWorld;

namespace {

struct ObjectingSystem : EntityLookup {
  ObjectingSystem() {
    On<&ObjectingSystem::Object>();
    // The flag is static and outlives a world, so a new system resets it.
    Objects = false;
  }
  void Object(VetoQuery& query) { query.Vetoed = Objects; }
  static inline bool Objects;
};

}  // namespace

TEST(VetoQuery, IsGrantedUnlessAHandlerRefuses) {
  BattleWorld world([](IEngineService& engine) { engine.RegisterSystem<ObjectingSystem>(); });
  EXPECT_TRUE(VetoQuery::Ask());
  ObjectingSystem::Objects = true;
  EXPECT_FALSE(VetoQuery::Ask());
}
