/*
 * Checks which pairs of entities count as hostile. Make builds each one from a side, a target
 * marker and a friend group, where 0 leaves a group out, so the expectations differ in little but
 * these three.
 */
#include "battle/teams/hostility.h"

#include <gtest/gtest.h>

#include "framework/engine/engine.h"
#include "framework/framework_test.h"
#include "model/groups.h"

using namespace game;

namespace {

class TeamUtilTest : public FrameworkTest {
 protected:
  IEntity& Make(int side, bool isTarget = true, int friends = 0) {
    IEntity& entity = world.CreateEntity("Entity");
    if (side) entity.JoinGroup<TeamGroupComponent>(side);
    if (isTarget) entity.AddComponentOf<TargetMarkerComponent>();
    if (friends) entity.JoinGroup<FriendGroupComponent>(friends);
    return entity;
  }
};

}  // namespace

TEST_F(TeamUtilTest, EntitiesAreHostileUnlessTheyShareASideOrGroup) {
  Start();
  EXPECT_TRUE(TeamUtil::IsHostile(Make(1), Make(2)));
  EXPECT_FALSE(TeamUtil::IsHostile(Make(1), Make(1)));
  EXPECT_FALSE(TeamUtil::IsHostile(Make(1, true, 5), Make(2, true, 5)));
  EXPECT_TRUE(TeamUtil::IsHostile(Make(1, true, 5), Make(2, true, 6)));
  // Without its target marker, either one turns a pair of the same side hostile.
  EXPECT_TRUE(TeamUtil::IsHostile(Make(1, false), Make(1)));
  EXPECT_TRUE(TeamUtil::IsHostile(Make(1), Make(1, false)));
  // Having no side in common is enough, even when both have none.
  EXPECT_TRUE(TeamUtil::IsHostile(Make(0), Make(0)));
}
