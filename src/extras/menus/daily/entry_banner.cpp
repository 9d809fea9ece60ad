/*
 * Shows an item's banner picture, answers two queries about the item and keeps its latest value
 * from the server. The queries are answered through the event itself: a handler writes Result,
 * which the sender can read afterwards. The value lives in an EntryValueComponent that exists only
 * between a change and the next clearing.
 */
#include "extras/menus/daily/entry_banner.h"

#include "framework/system.h"
#include "model/items/entity_looks.h"
#include "ui/animation/banner_image.h"

namespace game {

REGISTER(BannerTextsComponent);
REGISTER(LinksOffComponent);
REGISTER(QueryBlockComponent);
REGISTER(EntryValueChangedEvent);
REGISTER(EntryValueClearedEvent);

namespace {

/// Shows the banner of an item, answers queries about the item, and stores the item's EntryValueComponent.
class EntryBannerSystem : public EntityLookup {
 public:
  using TextsNode = NodeWith<BannerTextsComponent>;
  struct BannerNode : TextsNode {
    Has<EntryBannerView> View;
  };

  EntryBannerSystem() {
    On<&EntryBannerSystem::OnShowBanner>();
    On<&EntryBannerSystem::OnLinkQuery>();
    On<&EntryBannerSystem::OnBlockQuery>();
    On<&EntryBannerSystem::OnValueChanged>();
    On<&EntryBannerSystem::OnValueCleared>();
  }

  void OnShowBanner(ComponentAddedEvent&, BannerNode& item) {
    const std::string key = EntityLooks::IconOf(*item.Entity);
    // The picture comes from the item's icon key, so an item without a key shows no banner even if
    // both texts are set.
    if (item.Its->ImageText.empty() || item.Its->LinkText.empty() || key.empty()) return;
    item.View->Banner->ShowSpriteKey(key, EntryBannerView::AspectRatio);
    item.View->Banner->SetFitInside(true);
  }

  void OnLinkQuery(EntryLinkQuery& query, TextsNode& item, All<Optional<NodeWith<LinksOffComponent>>> links) {
    // Without a link text, Result keeps the value it came with, which is false by default. A
    // missing LinksOffComponent counts as links being on.
    if (item.Its->HasLinkText()) query.Result = !links || !links->Its->IsOff;
  }
  void OnBlockQuery(EntryBlockQuery& query, Node& item) {
    query.Result = !item.Entity->HasComponentOf<QueryBlockComponent>();
  }

  void OnValueChanged(EntryValueChangedEvent& event, Node& item) {
    // The old component is removed first, so a change always ends with one fresh component that
    // holds the new value.
    item.Entity->RemoveComponentIfPresent<EntryValueComponent>();
    item.Entity->AddComponentOf<EntryValueComponent>([&](auto& made) { made.Value = event.Value; });
  }
  void OnValueCleared(EntryValueClearedEvent&, Node& item) {
    item.Entity->RemoveComponentIfPresent<EntryValueComponent>();
  }
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, EntryBannerSystem);

}  // namespace

}  // namespace game
