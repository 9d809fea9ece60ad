#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "framework/group.h"
#include "net/protocol/shared_marker.h"

namespace game {

class IconSlot;

// The steps in which a card becomes complete.

struct CardStepsMarker : PlainComponent, SharedMarker {};  // the card reports to the CardStateSet

/// On a card, for its latest report.
struct CardStepComponent : PlainComponent {
  std::int32_t Percent = 100, Reserved = 0;
};
struct CardNameComponent : PlainComponent {
  std::string Name;
};

struct CardHolderMarker : PlainComponent {};      // the entity with the set
struct ConfiguredCardMarker : PlainComponent {};  // one of those
struct CardsPresentMarker : PlainComponent {};    // on the set, when it is complete for the first time
struct CardsSettledMarker : PlainComponent {};    // on the set, half a second after it was complete

// To the set.
struct CardStateCompleteEvent : EcsEvent {};
struct CardsPresentEvent : EcsEvent {};
struct CardsSettledEvent : EcsEvent {};

// The one card that is selected.

/// Joins the cards of which one is selected.
class CardGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

/// Names a card by its id.
struct CardReferenceComponent : PlainComponent, SharedMarker {
  EntityId Card = 0;
  FIELDS(PlainComponent, Card)
};

/// On the view of a card.
class CardIconView : public Behaviour, public IComponent {
 public:
  Ref<IconSlot> Slot;
  FIELDS(Behaviour, Slot)
};

}  // namespace game
