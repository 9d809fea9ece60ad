/*
 * Checks which of two HolderEntry values is preferred: one held by another player beats the user's
 * own only while the user's BorrowedSlotComponent names its slot entity.
 */
#include "menus/items/item_owner_list.h"

#include "menus/items/item_world.h"

using namespace game;

namespace {

using namespace test;

class VehicleList : public ItemTest {};

TEST_F(VehicleList, BorrowedVehicleIsPreferredOnlyWhileDriven) {
  auto entry = [&](const char* name, IEntity& holder) {
    IEntity& slot = Entity(name);
    slot.AddComponentOf<ItemHolder>().UserId = holder.Id();
    return HolderEntry{.Name = name, .Enabled = true, .Holder = slot.Share()};
  };
  const HolderEntry own = entry("Own", user), lent = entry("Lent", Entity("Other"));
  EXPECT_FALSE(ItemOwnerList::IsPreferred(lent, &own));
  user.AddComponentOf<BorrowedSlotComponent>().GroupEntity = lent.Holder->Id();
  EXPECT_TRUE(ItemOwnerList::IsPreferred(lent, &own));
  // With the arguments swapped the answer must flip, or a sort could not rely on it.
  EXPECT_FALSE(ItemOwnerList::IsPreferred(own, &lent));
}

}  // namespace
