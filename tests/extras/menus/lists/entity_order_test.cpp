#include "extras/menus/lists/entity_order.h"

#include "menus/navigation/navigation_world.h"

namespace game {
namespace {

class EntityOrder : public testing::Test, protected NavigationWorld {};

TEST_F(EntityOrder, MarkedEntitiesComeFirstAndLateOnesLast) {
  const IEntity* ordered[] = {&With(OrderMarkComponent(), Of<OrderKeyComponent>(9)), &With(Of<OrderKeyComponent>(3)),
                              &With(OrderLateComponent(), Of<OrderKeyComponent>(7)),
                              &With(OrderMarkComponent(), OrderLateComponent(), Of<OrderKeyComponent>(0))};
  for (int a = 0; a < 4; ++a) {
    for (int b = 0; b < 4; ++b) EXPECT_EQ(EntityViewComparer::Compare(ordered[a], ordered[b]), a < b ? -1 : a > b);
  }
  EXPECT_EQ(EntityViewComparer::Compare(ordered[0], nullptr), 0);
}

}  // namespace
}  // namespace game
