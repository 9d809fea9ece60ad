/*
 * Checks banner entries on items: when a banner shows the item's icon, how queries about links and
 * blocking are answered, and how a changing value is kept. Queries and events are sent to the item
 * entity, and the outcome is read from the query object or from the item's components.
 */
#include "extras/menus/daily/entry_banner.h"

#include "menus/navigation/navigation_world.h"
#include "model/items/item_components.h"
#include "ui/animation/banner_image.h"
#include "ui/building/ui_tree.h"

namespace game {
namespace {

class EntryBanners : public testing::Test, protected NavigationWorld {
 protected:
  EntryBanners() : NavigationWorld({"EntryBannerSystem"}) {}

  // The query is a local variable, so the Result read after sending is the one that the handlers
  // have set.
  template <class Query>
  bool Ask(IEntity& item) {
    Query query;
    Send(query, item);
    return query.Result;
  }
};

TEST_F(EntryBanners, BannerNeedsBothTexts) {
  const auto prefab = Ui::Prefab<EntryBannerView>("Banner", [](EntryBannerView& view, GameObject& root) {
    root.AddComponent<EntityBehaviour>();
    view.Banner = BannerImage::Build<Image>(root);
    view.Banner->ImageObject->AddComponent<SpriteByKeyImage>();
  });
  const auto shownKey = [&](const char* image, const char* link) {
    // The icon is the same in each case, so the different outcomes depend on the two texts alone.
    IEntity& item = With(Of<BannerTextsComponent>(image, link), Of<ItemIconComponent>("crate"));
    return Spawn(prefab->GetGameObject(), &item)->GetComponentInChildren<SpriteByKeyImage>()->Key;
  };
  EXPECT_EQ(shownKey("New", "More"), "crate");
  EXPECT_EQ(shownKey("New", ""), "");
  EXPECT_EQ(shownKey("", "More"), "");
}

TEST_F(EntryBanners, LinksAndItemsCanBeBlocked) {
  // EntryBlockQuery gives true for the item without QueryBlockComponent and false for the one with
  // it.
  IEntity& linked = With(Of<BannerTextsComponent>("<link=7>New</link>"), QueryBlockComponent());
  IEntity& plain = With(Of<BannerTextsComponent>("New"));
  EXPECT_TRUE(Ask<EntryLinkQuery>(linked) && Ask<EntryBlockQuery>(plain));
  EXPECT_FALSE(Ask<EntryLinkQuery>(plain) || Ask<EntryBlockQuery>(linked));
  // The component sits on an entity of its own and still turns off the link of the other item.
  With(Of<LinksOffComponent>(true));
  EXPECT_FALSE(Ask<EntryLinkQuery>(linked));
}

TEST_F(EntryBanners, NewValueReplacesOldValue) {
  IEntity& item = With();
  for (int value : {3, 8}) Send(Of<EntryValueChangedEvent>(value), item);
  EXPECT_EQ(item.GetComponentOf<EntryValueComponent>().Value, 8);
  Send(EntryValueClearedEvent(), item);
  EXPECT_FALSE(item.HasComponentOf<EntryValueComponent>());
}

}  // namespace
}  // namespace game
