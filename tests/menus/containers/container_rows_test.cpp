/*
 * Checks that an item listed by two containers is linked to the one sold first, and is linked to
 * the other as soon as the first one's market entity is deleted.
 */
#include "menus/containers/container_rows.h"

#include "menus/items/item_world.h"

using namespace game;

namespace {

using namespace test;

class ContainerRows : public ItemTest {
 protected:
  ContainerRows() : ItemTest({"ContentRowsSystem"}) {}
};

TEST_F(ContainerRows, ItemMovesToAnotherContainerWhenItsOwnIsWithdrawn) {
  const Item paint = Sell<CategoryMarker3>("Paint");
  const auto chest = SellContainer("Chest", 10, {paint}), box = SellContainer("Box", 10, {paint});
  ASSERT_EQ(ContainerLinks::SourceOf(paint->Market()), &chest->Market());
  Engine().DeleteEntity(chest->Market());
  EXPECT_EQ(ContainerLinks::SourceOf(paint->Market()), &box->Market());
}

}  // namespace
