#pragma once

#include <algorithm>

#include "framework/event.h"
#include "menus/items/item_view_model.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// To an item: highlights the item instead of others of its category.
struct ItemCardEvent : EcsEvent {};
struct ItemCardSelectedEvent : EcsEvent {};  // to the owned item, or to the market item if the player owns none
struct ItemCardSystem {
  static void SendCardEvent(IEntity& item);
};

/// On a market item with a configuration: the id of the folder that contains the configuration.
struct PreviewKindComponent : PlainComponent {
  std::int64_t Kind = 0;
  FIELDS(PlainComponent, Kind)
};
/// On a view. Its items keep their highlight when PreviewKindEvent clears all others.
class HighlightHoldComponent : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
  ItemList Items;
};
struct PinnedItemMarker : PlainComponent, SharedMarker {};  // on an item to highlight instead of the mounted item

/// Moves the highlights back to the mounted items.
struct PreviewKindEvent : EcsEvent {
  std::int64_t Kind = 0;      // id of a folder whose items do not change
  EntityId ReleasedHold = 0;  // entity whose HighlightHoldComponent is ignored
};

}  // namespace game
