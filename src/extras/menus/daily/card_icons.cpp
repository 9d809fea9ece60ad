#include "extras/menus/daily/card_icons.h"

#include "framework/system.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "ui/lists/selection_events.h"
#include "ui/looks/icon_slot.h"

namespace game {
namespace {

/// Hides the icon of a card when its view appears or the cards change. Deselects the card when its view disappears.
class CardIconSystem : public EntityLookup {
 public:
  using ViewNode = NodeWith<CardIconView>;

  CardIconSystem() {
    On<&CardIconSystem::Deselect>();
    On<&CardIconSystem::HideSlot>();
    On<&CardIconSystem::UnmarkAndHide>();
  }

  void Deselect(ComponentRemovedEvent&, ViewNode& view) {
    view.Entity->RemoveComponentIfPresent<ListSelectedComponent>();
  }
  void HideSlot(ComponentAddedEvent&, ViewNode& view) { view.Its->Slot->Hide(); }

  void UnmarkAndHide(ItemCardsChangedEvent&, ViewNode& view) {
    view.Entity->RemoveComponentIfPresent<HighlightMarker>();
    view.Its->Slot->Hide();
  }
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, CardIconSystem);

}  // namespace
}  // namespace game
