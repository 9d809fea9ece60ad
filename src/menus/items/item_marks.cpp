/*
 * Tracks which owned items the player has seen and how far the collections are. ItemSeenComponent
 * on the item is the lasting state, and the mark on a view only mirrors it: events update views
 * that exist, and a view added later reads the component. Progress is summed over all counters and
 * sent to an indicator as a Fraction01, which ShowProgress draws. A second system removes the seen
 * state and the highlight when an item stops being owned or mounted.
 */
#include "menus/items/item_marks.h"

#include "framework/system.h"
#include "menus/items/item_highlight.h"
#include "menus/navigation/popup_queue.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "model/items/module_components.h"
#include "ui/gauges/progress_fill.h"
#include "ui/lists/selection_events.h"
#include "ui/menu/screen_requests.h"

namespace game {

REGISTER(ItemCounterComponent);

namespace {

struct OwnedNode : Node {
  Has<OwnedMarker> Owned;
  Has<ItemLinkComponent> Link;
};
struct MountedNode : OwnedNode {
  Has<FlaggedMarker> Mounted;
};

/// Marks owned items that are new to the player, and reports the progress of collections.
class ItemMarkerSystem : public EntityLookup {
 public:
  struct OwnedCounterNode : NodeWith<ItemCounterComponent> {
    Has<OwnedMarker> Owned;
  };
  struct MarketCounterNode : NodeWith<ItemCounterComponent> {
    Has<ItemTextComponent> Text;
  };

  ItemMarkerSystem() {
    On<&ItemMarkerSystem::MarkSeen>();
    On<&ItemMarkerSystem::MarkNew>();
    On<&ItemMarkerSystem::ShowMark>();
    On<&ItemMarkerSystem::ShowMarkOfNew>();
    On<&ItemMarkerSystem::TellProgress<MarketProgressIndicator, MarketCounterNode>>();
    On<&ItemMarkerSystem::TellProgress<OwnedProgressIndicator, OwnedCounterNode>>();
    On<&ItemMarkerSystem::TellNewProgress>();
    On<&ItemMarkerSystem::ShowProgress>();
  }

  void MarkSeen(AnyOf<RowSelectedEvent, LinkTargetEvent, ItemSelectedEvent, MountItemEvent, ItemCardSelectedEvent>,
                OwnedNode& item, Self<Optional<NodeWith<NewItemMark>>> view) {
    // The seen state is stored even if the entity has no view, so a view that is added later
    // starts without the mark.
    item.Entity->AddComponentIfAbsent<ItemSeenComponent>();
    if (view) view->Its->Mark->SetActive(false);
  }
  /// Marks an item that the player gets or that changes. Items that the server shares at the sign-in are not new.
  void MarkNew(AnyOf<ComponentAddedEvent, ItemCountChangedEvent, ItemLevelChangedEvent>, OwnedNode& item,
               All<Optional<NodeWith<AccountReadyMarker>>> user) {
    // A user with AccountReadyMarker means that the sign-in is over. Before that, each arriving
    // item is stored as seen and gets no mark.
    if (user) {
      item.Entity->RemoveComponentIfPresent<ItemSeenComponent>();
      // Removing the component affects views that are added later; this event shows the mark on a
      // view that is already there.
      ScheduleEventOfTypeOnNode<ItemFlagEvent>(item);
    } else {
      item.Entity->AddComponentIfAbsent<ItemSeenComponent>();
    }
    ScheduleEventOfTypeOnNode<ItemCardsChangedEvent>(item);
  }
  void ShowMark(ItemFlagEvent& flag, NodeWith<NewItemMark>& view) { view.Its->Mark->SetActive(flag.Value); }
  void ShowMarkOfNew(ComponentAddedEvent&, NodeWith<NewItemMark>& view) {
    // Covers views that appear after the item was marked and so missed its ItemFlagEvent.
    view.Its->Mark->SetActive(!view.Entity->HasComponentOf<ItemSeenComponent>());
  }

  template <class Indicator, class Counter>
  void TellProgress(ComponentAddedEvent&, NodeWith<Indicator>& indicator, All<NodeList<Counter>> counters) {
    // Sums first and divides once, so large collections weigh more: 1 of 2 and 3 of 10 give 4/12,
    // about 0.33, and not the average of 0.5 and 0.3.
    std::int64_t done = 0, total = 0;
    for (Counter& counter : counters) {
      done += counter.Its->Done;
      total += counter.Its->Total;
    }
    // Without counters, or with totals of 0, the progress is 1 and not a division by zero, so the
    // indicator shows a full bar.
    Fraction01 progress(total > 0 ? static_cast<float>(done) / static_cast<float>(total) : 1);
    ScheduleEventOnNode(progress, indicator);
  }
  /// Updates the indicators while a screen is open. The server replaces the counter of an item that the player gets.
  void TellNewProgress(ComponentAddedEvent& added, MarketCounterNode&,
                       All<NodeList<NodeWith<MarketProgressIndicator>>> indicators,
                       All<NodeList<MarketCounterNode>> counters) {
    // Recomputes the whole sum from the current counters instead of adding a difference, so a
    // replaced counter is not counted twice.
    for (auto& indicator : indicators) TellProgress(added, indicator, counters);
  }
  void ShowProgress(Fraction01& progress, NodeWith<MarketProgressIndicator>& indicator) {
    if (!indicator.Its->Bar) return;
    indicator.Its->Bar->SetFillAmount(progress.Value);
    // The percentage is cut, not rounded: 0.996 is shown as 99.
    indicator.Its->Caption->SetContent(
        FormatText(indicator.Its->CaptionKey.Text(), TruncToInt32(progress.Value * 100)));
  }
};
INSTALL("MenuScreensInstaller.Install", 500, ItemMarkerSystem);

/// Removes the menu's markers from items that are no longer owned or mounted.
class ItemCleanUpSystem : public EntityLookup {
 public:
  ItemCleanUpSystem() {
    On<&ItemCleanUpSystem::DropSeen>();
    On<&ItemCleanUpSystem::DropHighlight>();
  }
  void DropSeen(ComponentRemovedEvent&, OwnedNode& item) { item.Entity->RemoveComponentIfPresent<ItemSeenComponent>(); }
  // Runs when an item stops matching MountedNode, which happens when it loses the mounted marker
  // but also when it loses ownership or its link.
  void DropHighlight(ComponentRemovedEvent&, MountedNode& item) {
    item.Entity->RemoveComponentIfPresent<HighlightMarker>();
  }
};
INSTALL("MenuScreensInstaller.Install", 500, ItemCleanUpSystem);

}  // namespace
}  // namespace game
