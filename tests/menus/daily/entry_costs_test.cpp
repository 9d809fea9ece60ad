/*
 * Checks how the copies a player owns change an item's price. Copies are entities in the owner's
 * group that also carry the owner's id, and the model is read two frames after each change.
 */
#include "menus/daily/entry_costs.h"

#include "menus/items/item_model_provider.h"
#include "menus/navigation/navigation_world.h"
#include "model/groups.h"
#include "model/items/reward_components.h"

namespace game {
namespace {

class EntryCosts : public testing::Test, protected NavigationWorld {
 protected:
  EntryCosts() : NavigationWorld({"EntryCostSystem"}) {
    ServiceRegistry::Instance().Register(models);
    User.JoinGroup<PlayerGroupComponent>(User);
  }

  template <class... Components>
  IEntity& OwnedBy(IEntity& owner, const Components&... components) {
    IEntity& one = With(components...);
    one.JoinGroup<PlayerGroupComponent>(owner);
    Give(one, Of<OwnerIdComponent>(owner.Id()));
    Frames(2);
    return one;
  }
  const std::shared_ptr<ItemModelProvider> models = std::make_shared<ItemModelProvider>();
};

TEST_F(EntryCosts, OnlyCopiesOfUserRaiseNextPrice) {
  // The rule adds 30 for each counted copy, and the bonus takes 50 percent off the first one.
  const ItemViewModel& item = models->At(With(Of<CostRule>(1, 30, 0), Of<FirstEntryBonusComponent>(50)).Id());
  OwnedBy(Named("Bob"));
  EXPECT_EQ(item.DiscountPercent, 50);
  EXPECT_EQ(item.PriceExtra, 0);

  // An exempt copy ends the first-time discount but adds nothing to the price.
  OwnedBy(User, CostExemptComponent());
  EXPECT_EQ(item.DiscountPercent, 0);
  EXPECT_EQ(item.PriceExtra, 0);

  // Two counted copies add 2 * 30 = 60. Taking the owner's id from one leaves 30, although it is
  // still in the group.
  OwnedBy(User);
  IEntity& last = OwnedBy(User);
  EXPECT_EQ(item.PriceExtra, 60);
  last.RemoveComponentOf<OwnerIdComponent>();
  Frames(2);
  EXPECT_EQ(item.PriceExtra, 30);
}

}  // namespace
}  // namespace game
