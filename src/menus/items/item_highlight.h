#pragma once

#include <algorithm>

#include "framework/event.h"
#include "menus/items/item_view_model.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// To an item: among those of its category it is the one to look at.
struct ItemCardEvent : EcsEvent {};
struct ItemCardSelectedEvent : EcsEvent {};  // to the owned item, else to that of the market
struct ItemCardSystem {
  static void SendCardEvent(IEntity& item);
};

/// On an item of the market that has a configuration: the id of the folder in which that stands.
struct PreviewKindComponent : PlainComponent {
  std::int64_t Kind = 0;
  FIELDS(PlainComponent, Kind)
};
/// On a view whose items keep their highlight while the others lose it.
class HighlightHoldComponent : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
  ItemList Items;
};
struct PinnedItemMarker : PlainComponent, SharedMarker {};  // on an item that is looked at in place of the mounted one

/// Leads the highlights back to the mounted items.
struct PreviewKindEvent : EcsEvent {
  std::int64_t Kind = 0;      // its items stay as they are
  EntityId ReleasedHold = 0;  // this entity holds nothing
};

}  // namespace game
