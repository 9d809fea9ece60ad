#include "extras/menus/items/entity_amount_comparer.h"

#include "menus/upgrades/module_world.h"

using namespace game;
using namespace test;
namespace {

class ItemOrder : public ModuleTest {};

TEST_F(ItemOrder, ItemsAreOrderedByTheirFirstAmount) {
  IEntity &dear = plate->Market(), &cheap = loader->Market(), &free = shield->Market();
  dear.AddComponentOf<PrimaryPriceComponent>().Price = 50;
  cheap.AddComponentOf<PrimaryPriceComponent>();
  cheap.AddComponentOf<SecondaryPriceComponent>().Price = 5;
  EXPECT_EQ(EntityAmountComparer::Compare(&dear, &cheap), 1);
  EXPECT_EQ(EntityAmountComparer::Compare(&free, &cheap), -1);
  EXPECT_EQ(EntityAmountComparer::Compare(&dear, nullptr), 0);
  EXPECT_EQ(EntityAmountComparer::AmountOf(plate->Owned()), 50);
  plate->Owned().AddComponentOf<StackComponent>();
  EXPECT_EQ(EntityAmountComparer::AmountOf(plate->Owned()), std::nullopt);
}

}  // namespace
