#pragma once

// The two ways in which a card strip is kept in step with entities.

#include "framework/event.h"
#include "framework/group.h"
#include "net/protocol/shared_marker.h"
#include "platform/core/behaviour.h"

namespace game {

/// Joins the entity of a strip and those that it is filled with.
class StripGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

enum class StripSection : std::uint8_t { Leading, Owned, Offered, Trailing };  // in the order of their cards
NAMES(StripSection, Leading, Owned, Offered, Trailing)

struct StripItemComponent : PlainComponent, SharedMarker {
  StripSection Section = StripSection::Leading;
  std::int32_t Order = 0;
  EntityId ItemId = 0;  // on the market: what is owned is not offered
  FIELDS(PlainComponent, Section, Order, ItemId)
};
struct StripPreferredMarker : PlainComponent,
                              SharedMarker {};  // it is selected when nothing is remembered; it needs no card

/// In the group of a strip: the selection outlives its fillings.
struct StripMemoryComponent : PlainComponent, SharedMarker {
  std::weak_ptr<IEntity> Selected;
};

struct CardStripFillBroadcastToMembersEvent : EcsEvent {};  // to an entity with an EntityListComponent
struct StripMembersEvent : EcsEvent {};                     // from there to all that it lists

/// In a card of a strip that its owner fills: its object is shown while the card is selected.
class CardSelectionMarker : public Behaviour {
 public:
  FIELDS(Behaviour)
};

}  // namespace game
