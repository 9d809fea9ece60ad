// Compares the collections of the framework with simple ones.

#include <gtest/gtest.h>

#include "framework/collections/flat_map.h"
#include "framework/engine_world.h"

using namespace game;

TEST(EntitySet, KeepsItsOrderThroughRandomChanges) {
  auto world = EngineWorld::With<>();
  std::vector<IEntity*> all, expected;
  for (int i = 0; i < 200; ++i) all.push_back(&world.Make<>());
  EntitySet set;
  // The fixed seed gives the same sequence in each run, so a failure can be repeated.
  std::uint32_t random = 1;
  for (int step = 0; step < 20000; ++step) {
    random = random * 1664525 + 1013904223;
    IEntity* entity = all[(random >> 8) % (step % 2000 < 1000 ? 200 : 12)];  // the set also shrinks to a few entities
    auto found = std::find(expected.begin(), expected.end(), entity);
    // About a third of the draws try a removal even if the entity is absent, which covers the
    // false result of Remove. Late in each block of 2000 steps, a drawn entity that is present is
    // removed in any case.
    if ((random >> 24) % 3 == 0 || (found != expected.end() && step % 2000 > 1500)) {
      ASSERT_EQ(set.Remove(*entity), found != expected.end());
      if (found != expected.end()) expected.erase(found);
    } else {
      ASSERT_EQ(set.Add(*entity), found == expected.end());
      if (found == expected.end()) expected.push_back(entity);
    }
    ASSERT_EQ(set.size(), expected.size());
    if (step % 100 == 0) {
      ASSERT_EQ(set.ToList(), expected);
    }
  }
}

TEST(EntitySet, CanChangeDuringAnIteration) {
  auto world = EngineWorld::With<>();
  EntitySet set;
  std::vector<IEntity*> all;
  for (int i = 0; i < 100; ++i) set.Add(*all.emplace_back(&world.Make<>()));
  std::vector<IEntity*> visited;
  for (IEntity& entity : set) {
    visited.push_back(&entity);
    set.Remove(entity);
    // Removes entities ahead of the iteration, from the back: all[99] in the first round down to
    // all[51] in the 49th. The loop therefore still reaches all[0] to all[50], which makes 51
    // visits.
    if (visited.size() < 50) set.Remove(*all[100 - visited.size()]);
    // Entities added during the loop are not visited, otherwise it would not end. One is added per
    // visit and the original 100 are all removed, so 51 remain.
    set.Add(world.Make<>());
  }
  EXPECT_EQ(visited, std::vector<IEntity*>(all.begin(), all.begin() + 51));
  EXPECT_EQ(set.size(), 51u);
}

TEST(FlatMap, HasTheSameContentsAsAMap) {
  FlatMap<const void*, int> flat;
  std::map<const void*, int> expected;
  std::vector<char> places(5000);
  std::uint32_t random = 7;
  for (int step = 0; step < 20000; ++step) {
    random = random * 1664525 + 1013904223;
    // The keys are addresses 8 bytes apart and are compared but not read. The highest index is 299
    // * 8 = 2392, inside the 5000 places.
    const void* key = &places[(random >> 8) % 300 * 8];
    if (random >> 31) {
      flat[key] = expected[key] = step;
    } else {
      ASSERT_EQ(flat.Remove(key), expected.erase(key) == 1);
    }
    ASSERT_EQ(flat.size(), expected.size());
  }
  // The sizes matched after the last step, so finding each expected key also rules out extra keys
  // in the flat map.
  for (auto& [key, value] : expected) {
    ASSERT_NE(flat.Find(key), nullptr);
    EXPECT_EQ(*flat.Find(key), value);
  }
}

TEST(BitSet, GrowsAndShrinksWithItsHighestBit) {
  BitSet set, other;
  set.Set(1300);
  EXPECT_EQ(set.Capacity(), 40u);
  EXPECT_EQ(set.Count(), 21u);
  other.Set(3);
  EXPECT_TRUE(set.ContainsAll({}) && set.ContainsNone(other) && !set.ContainsAll(other));
  set.Set(3);
  EXPECT_TRUE(set.ContainsAll(other) && !set.ContainsNone(other) && !other.ContainsAll(set));
  set.Clear(1300);
  EXPECT_TRUE(set == other);  // equal, although the capacities differ
  // Equal sets must have equal hash codes, or a hash lookup would miss a set that once held a
  // higher bit.
  EXPECT_EQ(set.GetHashCode(), other.GetHashCode());
}
