/*
 * Checks the names of the layers and which pairs of them collide, first as a complete table and
 * then after changes at run time. Both tests need a living Runtime, because the collision rules
 * belong to it and start afresh with the next one.
 */
#include "platform/physics/layers.h"

#include <gtest/gtest.h>

#include <set>

#include "platform/physics/physics.h"
#include "platform/runtime/runtime.h"

using namespace platform;

TEST(Layers, NamesAndCollisionsMatchTheProject) {
  Runtime runtime;
  EXPECT_EQ(LayerMask::LayerToName(2), "IgnoreRaycast");
  EXPECT_EQ(LayerMask::NameToLayer("Layer26"), 26);
  EXPECT_EQ(LayerMask::NameToLayer("Layer12"), -1);
  EXPECT_EQ(LayerMask::NameToLayer(""), -1);
  EXPECT_EQ(LayerMask::LayerToName(99), "");
  // Layers 18 and 23 give the bits 0x00040000 and 0x00800000. A name that is not found adds no
  // bit.
  EXPECT_EQ(LayerMask::GetMask({"Layer18", "Layer23", "None"}), 0x00840000);
  int named = 0;
  std::set<std::pair<int, int>> colliding;
  for (int a = 0; a < 32; ++a) {
    named += !LayerMask::LayerToName(a).empty();
    // Starting at b = a visits each pair once, with the smaller number first, and includes each
    // layer with itself. The table below must follow the same order within a pair.
    for (int b = a; b < 32; ++b) {
      EXPECT_EQ(Physics::GetIgnoreLayerCollision(a, b), Physics::GetIgnoreLayerCollision(b, a));
      if (!Physics::GetIgnoreLayerCollision(a, b)) colliding.emplace(a, b);
    }
  }
  EXPECT_EQ(named, 23);
  EXPECT_EQ(colliding, (std::set<std::pair<int, int>>{{0, 0},
                                                      {0, 11},
                                                      {8, 8},
                                                      {8, 11},
                                                      {8, 20},
                                                      {9, 9},
                                                      {9, 11},
                                                      {10, 10},
                                                      {10, 11},
                                                      {11, 11},
                                                      {11, 15},
                                                      {14, 26},
                                                      {16, 17},
                                                      {20, 20}}));
}

TEST(Layers, ChangeForOneRunOnly) {
  {
    Runtime runtime;
    Physics::IgnoreLayerCollision(0, 11);
    // Passing false does the opposite and lets a pair collide that is ignored by default.
    Physics::IgnoreLayerCollision(1, 2, false);
    EXPECT_TRUE(Physics::GetIgnoreLayerCollision(11, 0));
    EXPECT_FALSE(Physics::GetIgnoreLayerCollision(2, 1));
    // Numbers outside 0 to 31 count as ignored.
    EXPECT_TRUE(Physics::GetIgnoreLayerCollision(-1, 32));
  }
  // The first runtime has ended with its block, so this one must have the default rules again, in
  // which layers 0 and 11 collide.
  Runtime runtime;
  EXPECT_FALSE(Physics::GetIgnoreLayerCollision(11, 0));
}
