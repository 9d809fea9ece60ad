#include "menus/daily/entry_costs.h"

#include "menus/items/item_model_provider.h"
#include "menus/navigation/navigation_world.h"
#include "model/groups.h"
#include "model/items/entity_looks.h"
#include "model/items/item_components.h"
#include "model/items/reward_components.h"
#include "ui/animation/banner_image.h"
#include "ui/building/ui_tree.h"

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
  template <class Query>
  bool Ask(IEntity& item) {
    Query query;
    Send(query, item);
    return query.Result;
  }

  const std::shared_ptr<ItemModelProvider> models = std::make_shared<ItemModelProvider>();
};

TEST_F(EntryCosts, OnlyCopiesOfUserRaiseNextPrice) {
  const ItemViewModel& item = models->At(With(Of<CostRule>(1, 30, 0), Of<FirstEntryBonusComponent>(50)).Id());
  OwnedBy(Named("Bob"));
  EXPECT_EQ(item.DiscountPercent, 50);
  EXPECT_EQ(item.PriceExtra, 0);

  OwnedBy(User, CostExemptComponent());
  EXPECT_EQ(item.DiscountPercent, 0);
  EXPECT_EQ(item.PriceExtra, 0);

  OwnedBy(User);
  IEntity& last = OwnedBy(User);
  EXPECT_EQ(item.PriceExtra, 60);
  last.RemoveComponentOf<OwnerIdComponent>();
  Frames(2);
  EXPECT_EQ(item.PriceExtra, 30);
}

TEST_F(EntryCosts, BannerNeedsBothTexts) {
  const auto prefab = Ui::Prefab<EntryBannerView>("Banner", [](EntryBannerView& view, GameObject& root) {
    root.AddComponent<EntityBehaviour>();
    view.Banner = BannerImage::Build<Image>(root);
    view.Banner->ImageObject->AddComponent<SpriteByKeyImage>();
  });
  const auto shownKey = [&](const char* image, const char* link) {
    IEntity& item = With(Of<BannerTextsComponent>(image, link), Of<ItemIconComponent>("crate"));
    return Spawn(prefab->GetGameObject(), &item)->GetComponentInChildren<SpriteByKeyImage>()->Key;
  };
  EXPECT_EQ(shownKey("New", "More"), "crate");
  EXPECT_EQ(shownKey("New", ""), "");
  EXPECT_EQ(shownKey("", "More"), "");
}

TEST_F(EntryCosts, LinksAndItemsCanBeBlocked) {
  IEntity& linked = With(Of<BannerTextsComponent>("<link=7>New</link>"), QueryBlockComponent());
  IEntity& plain = With(Of<BannerTextsComponent>("New"));
  EXPECT_TRUE(Ask<EntryLinkQuery>(linked) && Ask<EntryBlockQuery>(plain));
  EXPECT_FALSE(Ask<EntryLinkQuery>(plain) || Ask<EntryBlockQuery>(linked));
  With(Of<LinksOffComponent>(true));
  EXPECT_FALSE(Ask<EntryLinkQuery>(linked));
}

TEST_F(EntryCosts, NewValueReplacesOldValue) {
  IEntity& item = With();
  for (int value : {3, 8}) Send(Of<EntryValueChangedEvent>(value), item);
  EXPECT_EQ(item.GetComponentOf<EntryValueComponent>().Value, 8);
  Send(EntryValueClearedEvent(), item);
  EXPECT_FALSE(item.HasComponentOf<EntryValueComponent>());
}

}  // namespace
}  // namespace game
