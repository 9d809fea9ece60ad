/*
 * Keeps HighlightMarker on the items that the player is looking at. Selections, new cards and item
 * changes are turned into an ItemCardEvent on one item, and its handler moves the highlight within
 * the category of that item. ItemSelectedEvent is stricter and clears the highlight in all
 * categories. PreviewKindEvent resets in two stages: ClearUnheld removes highlights that nobody
 * holds, then the late HighlightMounted restores the mounted items and applies the pinned ones.
 * Owned items are compared through their market items, which carry the category markers and the
 * folder id.
 */
#include "menus/items/item_highlight.h"

#include "framework/engine/event_dispatch.h"
#include "framework/entities/configured_entities.h"
#include "framework/system.h"
#include "menus/items/item_model_views.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "model/items/module_components.h"
#include "platform/ui/selectable.h"
#include "ui/lists/selection_events.h"
#include "ui/menu/screen_events.h"
#include "ui/menu/screen_requests.h"

namespace game {

REGISTER(PinnedItemMarker);

// Schedules the event instead of changing the marker here, so the highlight moves when the event
// is handled, not when this call returns.
void ItemCardSystem::SendCardEvent(IEntity& item) { EventDispatch::ScheduleNew<ItemCardEvent>(&item); }

namespace {

struct OwnedNode : Node {
  Has<OwnedMarker> Owned;
  Has<ItemLinkComponent> Link;
};
struct MountedNode : OwnedNode {
  Has<FlaggedMarker> Mounted;
};
using HighlightedNode = NodeWith<HighlightMarker>;

/// Moves the highlight to the items that the player looks at.
class ItemCardEventsSystem : public EntityLookup {
 public:
  using MarketNode = NodeWith<ItemTextComponent>;

  // Keeps card entities out of AnnounceChosen. For a card, AnnounceChosenCard sends the event to
  // the item of its model instead of to the entity that was selected.
  struct PlainNode : Node {
    Lacks<ItemModelView> NoCard;
  };

  ItemCardEventsSystem() {
    On<&ItemCardEventsSystem::Announce>();
    On<&ItemCardEventsSystem::AnnounceChanged>();
    On<&ItemCardEventsSystem::AnnounceChosen>();
    On<&ItemCardEventsSystem::AnnounceChosenCard>();
    OnLate<&ItemCardEventsSystem::AnnounceShownCard>();  // late, so that the card has its model
    On<&ItemCardEventsSystem::AnnounceListed>();
    On<&ItemCardEventsSystem::Highlight>();
    On<&ItemCardEventsSystem::HighlightAlone>();
    On<&ItemCardEventsSystem::PassHighlightOn>();
    On<&ItemCardEventsSystem::AddFolderId>();
    On<&ItemCardEventsSystem::RequestReset>();
    On<&ItemCardEventsSystem::ClearUnheld>();
    // Runs late so that it follows ClearUnheld, which handles the same event and would otherwise
    // remove the highlights added here.
    OnLate<&ItemCardEventsSystem::HighlightMounted>();
  }

  void Announce(AnyOf<RowSelectedEvent, LinkTargetEvent>, AnyOf<MarketNode, OwnedNode> item) {
    ItemCardSystem::SendCardEvent(*item.Entity);
  }
  void AnnounceChanged(AnyOf<When<ItemCountChangedEvent, OwnedNode>, When<ItemLevelChangedEvent, OwnedNode>,
                             When<ComponentAddedEvent, MountedNode>>
                           item) {
    ItemCardSystem::SendCardEvent(*item.Entity);
  }
  void AnnounceChosen(ItemCardSelectedEvent&, PlainNode& item) { ItemCardSystem::SendCardEvent(*item.Entity); }
  void AnnounceChosenCard(ItemCardSelectedEvent&, NodeWith<ItemModelView>& card) {
    if (card.Its->Model) ItemCardSystem::SendCardEvent(card.Its->Model->OwnedOrMarket());
  }
  /// Highlights the item of a new card, if the player cannot select the card.
  void AnnounceShownCard(ComponentAddedEvent&, NodeWith<ItemModelView>& card) {
    if (card.Its->Model && !card.Its->GetComponent<Selectable>())
      ItemCardSystem::SendCardEvent(card.Its->Model->OwnedOrMarket());
  }
  void AnnounceListed(ItemListModeEvent& list, Node&, All<NodeList<MountedNode>> mounted) {
    // Mode 0 looks for CategoryMarker1, and every other mode looks for CategoryMarker0. The loop
    // stops at the first mounted item that fits, so at most one event is sent; without a fit the
    // highlight stays as it is.
    const ClassInfo& category = list.Mode == 0 ? ClassOf<CategoryMarker1>() : ClassOf<CategoryMarker0>();
    for (MountedNode& item : mounted) {
      if (MarketOf(*item.Entity).HasComponent(category)) return ItemCardSystem::SendCardEvent(*item.Entity);
    }
  }

  void Highlight(ItemCardEvent&, Node& item) { ApplyHighlight(*item.Entity); }
  void HighlightAlone(ItemSelectedEvent&, Node& item) {
    // Unlike ApplyHighlight, this ignores categories: one item remains highlighted in total.
    for (auto& other : Highlighted()) {
      if (other.get() != item.Entity) other->RemoveComponentOf<HighlightMarker>();
    }
    item.Entity->AddComponentIfAbsent<HighlightMarker>();
  }
  /// Moves the highlight of a market item to the owned item when the player gets the item.
  void PassHighlightOn(ComponentAddedEvent&, OwnedNode& item) {
    // The owned item and its market item resolve to the same market entity and so count as one
    // category. Handling the event therefore also takes the marker off the market item.
    if (MarketOf(*item.Entity).HasComponentOf<HighlightMarker>()) ItemCardSystem::SendCardEvent(*item.Entity);
  }

  void AddFolderId(ComponentAddedEvent&, MarketNode& item) {
    const auto& config = Internal(*item.Entity).Config();
    // An existing component is kept, so the folder id is computed once for each item.
    if (!config || !config->HasPath() || item.Entity->HasComponentOf<PreviewKindComponent>()) return;
    const std::string path = config->Path();
    const std::size_t lastSlash = path.rfind('/');
    item.Entity->AddComponentOf<PreviewKindComponent>([&](auto& folder) {
      // Cuts the path at its last slash: "a/b/c" gives the id of "a/b". A path without a slash
      // gives the id of the empty path.
      folder.Kind = ConfigEntityIds::IdForPath(path.substr(0, lastSlash == path.npos ? 0 : lastSlash));
    });
  }

  // The event goes out with its default values, so it names no folder to spare and no hold to
  // release.
  void RequestReset(HomeScreenShownEvent&, Node& target) { ScheduleEventOfTypeOnNode<PreviewKindEvent>(target); }
  void ClearUnheld(PreviewKindEvent& reset, Node&, All<NodeList<NodeWith<HighlightHoldComponent>>> holds) {
    std::set<const IEntity*> held;
    for (auto& hold : holds) {
      // The hold of a view that is being released no longer protects its items, even though its
      // component is still on the entity.
      if (hold.Entity->Id() == reset.ReleasedHold) continue;
      // Both entities of a model are held, since the highlight can be on either. If the player
      // does not own the item, a null pointer goes into the set, which matches no highlighted
      // item.
      for (auto& item : hold.Its->Items) held.insert({item->MarketEntity().get(), item->OwnedItem.get()});
    }
    for (auto& item : Highlighted()) {
      if (!held.contains(item.get()) && !IsSpared(*item, reset)) item->RemoveComponentOf<HighlightMarker>();
    }
  }
  void HighlightMounted(PreviewKindEvent& reset, Node&, All<NodeList<NodeWith<PinnedItemMarker>>> pinned,
                        All<NodeList<MountedNode>> mounted) {
    for (MountedNode& item : mounted) {
      if (!IsSpared(*item.Entity, reset)) item.Entity->AddComponentIfAbsent<HighlightMarker>();
    }
    // Pinned items come last because ApplyHighlight takes the marker from the mounted item of the
    // same category. In the opposite order both would end up highlighted.
    for (Node& item : pinned) ApplyHighlight(*item.Entity);
  }

 private:
  // Returns a separate list of shared pointers, so callers can remove the marker inside their
  // loops without changing what they iterate over.
  static std::vector<std::shared_ptr<IEntity>> Highlighted() {
    std::vector<std::shared_ptr<IEntity>> items;
    for (Node& item : NodesOfType<HighlightedNode>()) items.push_back(item.Entity->Share());
    return items;
  }
  // Returns the market item of an owned item. An item without a link, or whose market entity does
  // not exist, is returned itself, so callers can pass either kind.
  static IEntity& MarketOf(IEntity& item) {
    auto* link = item.TryGetComponentOf<ItemLinkComponent>();
    return link && HasEntity(link->MarketId) ? GetEntityById(link->MarketId) : item;
  }
  // An item without a folder id is never spared, whatever Kind the event has.
  static bool IsSpared(IEntity& item, const PreviewKindEvent& reset) {
    auto* folder = MarketOf(item).TryGetComponentOf<PreviewKindComponent>();
    return folder && folder->Kind == reset.Kind;
  }

  template <class... Markers>
  static bool Agree(const IEntity& a, const IEntity& b) {
    // True if, for each marker, both entities have it or both lack it. One differing marker is
    // enough to make it false.
    return ((a.HasComponentOf<Markers>() == b.HasComponentOf<Markers>()) && ...);
  }
  // Two items that have none of these markers also count as the same category.
  static bool IsSameCategory(IEntity& a, IEntity& b) {
    return Agree<CategoryMarker0, CategoryMarker1, CategoryMarker2, CategoryMarker3, CategoryMarker4, CategoryMarker5,
                 CategoryMarker6, ExtraKindMarker, BoostMarker, LinkRouteBComponent>(MarketOf(a), MarketOf(b));
  }
  // Other categories keep their highlights, so several items can be highlighted at once, one for
  // each category.
  static void ApplyHighlight(IEntity& item) {
    for (auto& other : Highlighted()) {
      if (other.get() != &item && IsSameCategory(*other, item)) other->RemoveComponentOf<HighlightMarker>();
    }
    item.AddComponentIfAbsent<HighlightMarker>();
  }
};
INSTALL("MenuScreensInstaller.Install", 500, ItemCardEventsSystem);

}  // namespace
}  // namespace game
