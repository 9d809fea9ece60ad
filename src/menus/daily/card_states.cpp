/*
 * Connects the selection of rows with the card events that ItemCardSystem sends. A selected row
 * clears the other cards of its group and then gets ListSelectedComponent; this addition makes
 * RelayCard send the card. A CardReferenceComponent takes a second path: it holds only an id, so
 * its handlers look the card up first and do nothing if it does not exist.
 */
#include "menus/daily/card_states.h"

#include "framework/system.h"
#include "menus/items/item_highlight.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "ui/lists/selection_events.h"
#include "ui/menu/screen_requests.h"

namespace game {

REGISTER(CardGroupComponent);
REGISTER(CardReferenceComponent);

namespace {

/// Keeps one card of a group selected, and tells the item screens which card to show.
class CardSelectionRelaySystem : public EntityLookup {
 public:
  using CardNode = NodeWith<CardGroupComponent>;
  struct SelectedNode : CardNode {
    Has<ListSelectedComponent> Selected;
  };
  using ReferenceNode = NodeWith<CardReferenceComponent>;

  CardSelectionRelaySystem() {
    On<&CardSelectionRelaySystem::SelectExclusively>();
    On<&CardSelectionRelaySystem::RelayFirstCard>();
    On<&CardSelectionRelaySystem::RelayCard>();
    On<&CardSelectionRelaySystem::RelayUnselected>();
    On<&CardSelectionRelaySystem::RelayById>();
    On<&CardSelectionRelaySystem::ForwardById>();
  }

  // The other cards are cleared before this one is marked, so a group never has two marks at once.
  // A card that is already selected keeps its component, so nothing is added again.
  void SelectExclusively(RowSelectedEvent&, CardNode& card) {
    for (CardNode& other : GroupNodesOfType<CardGroupComponent, CardNode>(*card.Entity)) {
      if (other.Entity != card.Entity && other.Entity->IsAlive())
        other.Entity->RemoveComponentIfPresent<ListSelectedComponent>();
    }
    card.Entity->AddComponentIfAbsent<ListSelectedComponent>();
  }

  // Without a selection, the first card stands in, but it does not become selected.
  void RelayFirstCard(ItemCardsChangedEvent&, Node&, All<NodeList<CardNode>> cards,
                      All<NodeList<SelectedNode>> selected) {
    if (selected.empty() && !cards.empty()) ItemCardSystem::SendCardEvent(*cards[0].Entity);
  }

  void RelayCard(AnyOf<ComponentAddedEvent, ItemCardsChangedEvent>, SelectedNode& card) {
    ItemCardSystem::SendCardEvent(*card.Entity);
  }

  void RelayUnselected(LinkTargetEvent&, CardNode& card) {
    if (!card.Entity->HasComponentOf<ListSelectedComponent>()) ItemCardSystem::SendCardEvent(*card.Entity);
  }

  // An owned card also gets an ItemSelectedEvent; for the others, only the card event is sent.
  void RelayById(ItemCardsChangedEvent&, ReferenceNode& reference) {
    if (!HasEntity(reference.Its->Card)) return;
    IEntity& card = GetEntityById(reference.Its->Card);
    ItemCardSystem::SendCardEvent(card);
    if (card.HasComponentOf<OwnedMarker>()) ScheduleEventOfType<ItemSelectedEvent>(card);
  }

  void ForwardById(RowSelectedEvent&, ReferenceNode& reference) {
    if (HasEntity(reference.Its->Card)) ScheduleEventOfType<LinkTargetEvent>(GetEntityById(reference.Its->Card));
  }
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, CardSelectionRelaySystem);

}  // namespace

}  // namespace game
