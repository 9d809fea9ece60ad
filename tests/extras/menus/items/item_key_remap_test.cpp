#include "extras/menus/items/item_key_remap.h"

#include "menus/items/item_world.h"

using namespace game;

namespace {

using namespace test;

class ItemKeys : public ItemTest {
 protected:
  ItemKeys() : ItemTest({"ItemKeyRemapSystem"}) {}
};

TEST_F(ItemKeys, RemapReplacesEachKeyOnlyOnce) {
  auto& pending = Entity("Pending").AddComponentOf<PendingItemList>();
  auto& pair = Entity("Pair").AddComponentOf<ItemListPair>();
  pending.Entries = pair.First = {{1, 5}, {4, {}}};
  IdRemap remap;
  remap.PrimaryMap = {{1, 2}, {2, 3}};
  remap.SecondaryMap = {{5, 6}};
  user.ScheduleEvent(remap);
  EXPECT_EQ(pending.Entries[0].PrimaryKey, 2);
  EXPECT_EQ(pending.Entries[0].SecondaryKey, 6);
  EXPECT_EQ(pending.Entries[1].PrimaryKey, 4);
  EXPECT_EQ(pair.First[0].PrimaryKey, 2);
  EXPECT_EQ(pair.First[0].SecondaryKey, 5);
}

}  // namespace
