/*
 * Keeps card strips in step with the selection of entities. Adding or removing
 * ListSelectedComponent switches the marker inside the entity's card, while a RowSelectedEvent
 * selects the card and scrolls the strip to it. The strip given to a handler need not hold the
 * entity, so both paths test that first.
 */
#include "ui/cards/card_strip_contents.h"

#include "framework/system.h"
#include "ui/building/ui_ext.h"
#include "ui/building/widget_tree.h"
#include "ui/cards/card_strip.h"
#include "ui/lists/selection_events.h"

namespace game {

namespace {

/// Scrolls a card strip to the selected card and shows the card's selection marker.
class CardStripSelectionSystem : public EntityLookup {
 public:
  struct StripNode : Node {
    Has<ReorderableCardStrip> Strip;
  };
  using SelectedNode = NodeWith<ListSelectedComponent>;
  using EachStrip = Each<All<StripNode>>;

  CardStripSelectionSystem() {
    On<&CardStripSelectionSystem::ShowMarker>();
    On<&CardStripSelectionSystem::HideMarker>();
    On<&CardStripSelectionSystem::Focus>();
  }

  void ShowMarker(ComponentAddedEvent&, SelectedNode& item, EachStrip strip) { SetMarker(*item.Entity, *strip, true); }
  void HideMarker(ComponentRemovedEvent&, SelectedNode& item, EachStrip strip) {
    SetMarker(*item.Entity, *strip, false);
  }

  void Focus(RowSelectedEvent&, Node& item, EachStrip strip) {
    if (!Lists(*strip, *item.Entity)) return;
    // FocusCard causes this handler to run again. The test ends that chain: on the second event
    // the card is already selected and only the scroll remains.
    if (!strip->Strip->IsSelected(*item.Entity))
      strip->Strip->FocusCard(*item.Entity);  // sends another RowSelectedEvent
    strip->Strip->ScrollToCard(*item.Entity);
  }

 private:
  static bool Lists(StripNode& strip, IEntity& entity) { return strip.Strip->ContainsCard(entity); }

  static void SetMarker(IEntity& entity, StripNode& strip, bool shown) {
    // CardObject throws for an entity without a card, so this test must stay first.
    if (!Lists(strip, entity)) return;
    auto marker = WidgetTree::FindInChildren<CardSelectionMarker>(strip.Strip->CardObject(entity));
    if (marker) UiExt::SetActive(marker, shown);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, CardStripSelectionSystem);

}  // namespace

}  // namespace game
