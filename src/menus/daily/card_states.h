#pragma once

#include "framework/entity.h"
#include "framework/group.h"
#include "net/protocol/shared_marker.h"

namespace game {

// Selection of one card in a group.

/// Groups cards of which only one can be selected.
class CardGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

/// Refers to a card by its id.
struct CardReferenceComponent : PlainComponent, SharedMarker {
  EntityId Card = 0;
  FIELDS(PlainComponent, Card)
};

}  // namespace game
