/*
 * Checks the sort values given to two rewards: each is the negated count, so ascending order puts
 * the larger count first.
 */
#include "extras/menus/daily/entry_order.h"

#include "menus/navigation/navigation_world.h"

namespace game {
namespace {

class EntryOrder : public testing::Test, protected NavigationWorld {
 protected:
  EntryOrder() : NavigationWorld({"EntryOrderSystem"}) {}
};

TEST_F(EntryOrder, RewardWithHigherCountComesFirst) {
  constexpr EntityId crate = 7, other = 8;
  EntryRangeTableComponent table;
  table.Rows = {{"0-2", 10, {{crate, 1}}}, {"3-7", 25, {{crate, 4}}}};
  std::pair<int, int> order;
  Watch<EntryOrderEvent>([&](auto& event, IEntity&) { order = {event.First, event.Second}; });
  EntryOrderRequestEvent request;
  request.First = crate;
  request.Second = other;
  // Key 5 falls in the row 3-7, where crate has 4 and gets -4; the other reward isn't listed there
  // and gets 0.
  Send(request, With(Of<EntryKeyComponent>(5), table));
  EXPECT_EQ(order, std::pair(-4, 0));
  EntryCountsComponent counts;
  counts.Counts = {{other, 2}};
  // This entity has no table, so its own counts are used and the other reward gets -2.
  Send(request, With(counts));
  EXPECT_EQ(order, std::pair(0, -2));
}

}  // namespace
}  // namespace game
