/*
 * Checks that an id list event drops repeated ids, keeps their order and stores its target.
 */
#include "ui/lists/list_events.h"

#include <gtest/gtest.h>

namespace game {
namespace {

TEST(ListEvents, RepeatedIdsAreRemoved) {
  IdListTargetEvent event(3, std::vector<EntityId>{5, 5, 7});
  EXPECT_EQ(event.Ids.Values(), (std::vector<EntityId>{5, 7}));
  EXPECT_EQ(event.Target, 3);
}

}  // namespace
}  // namespace game
