/*
 * Checks that toggling a collider to refresh it restores the state it had before; simply switching
 * it off and on would enable a disabled one.
 */
#include "extras/battle/world/renderers_and_colliders.h"

#include <gtest/gtest.h>

#include "support/battle_world.h"

using namespace game;
using test::BattleWorld;

TEST(Colliders, RefreshingKeepsADisabledColliderDisabled) {
  BattleWorld world;
  Ref<BoxCollider> box = GameObject::Create("Gate")->AddComponent<BoxCollider>();
  for (bool isEnabled : {true, false}) {
    box->Enabled = isEnabled;
    ColliderRefresh::Toggle(box);
    EXPECT_EQ(box->Enabled, isEnabled);
  }
}
