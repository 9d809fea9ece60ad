/*
 * Checks two visitors that compare an own value with those of others.
 */
#include "battle/hud/score/standing.h"

#include <gtest/gtest.h>

#include "battle/hud/hud_test.h"

namespace game {
namespace {

using StandingTest = HudTest;

TEST_F(StandingTest, FindsCloseLeadingAndTiedValues) {
  IEntity &self = Entity<>(), &other = Entity<>();
  // The own value is 12 and the margin 3: 10 is near but behind, 15 takes the lead, and the 100 of
  // the entity itself must be ignored.
  NearStanding near{&self, 12, 3};
  near.Visit(self, 100);
  EXPECT_TRUE(near.Leading);
  near.Visit(other, 10);
  EXPECT_TRUE(near.Near && near.Leading);
  near.Visit(other, 15);
  EXPECT_FALSE(near.Leading);
  TieStanding tie{&self, 12};
  tie.Visit(other, 12);
  EXPECT_TRUE(tie.AllEqual && tie.Leading);
  tie.Visit(other, 11);
  EXPECT_TRUE(!tie.AllEqual && tie.Leading);
}

}  // namespace
}  // namespace game
