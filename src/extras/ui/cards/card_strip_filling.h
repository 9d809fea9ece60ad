#pragma once

#include "framework/event.h"
#include "framework/group.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// Joins a card strip and the entities that the strip shows.
class StripGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

enum class StripSection : std::uint8_t { Leading, Owned, Offered, Trailing };  // order of the cards
NAMES(StripSection, Leading, Owned, Offered, Trailing)

struct StripItemComponent : PlainComponent, SharedMarker {
  StripSection Section = StripSection::Leading;
  std::int32_t Order = 0;
  EntityId ItemId = 0;  // id on the market; hides the offers of an item that the user owns
  FIELDS(PlainComponent, Section, Order, ItemId)
};
/// On the entity to select if there is no remembered selection. If this market item has no card, the card of the user's
/// own item is selected.
struct StripPreferredMarker : PlainComponent, SharedMarker {};

/// On an entity of the strip's group: remembers the selected entity while the strip is filled again.
struct StripMemoryComponent : PlainComponent, SharedMarker {
  std::weak_ptr<IEntity> Selected;
};

struct CardStripFillBroadcastToMembersEvent : EcsEvent {};  // to an entity with an EntityListComponent
struct StripMembersEvent : EcsEvent {};                     // to all entities of the EntityListComponent

}  // namespace game
