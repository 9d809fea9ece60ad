#pragma once

#include "framework/entity.h"
#include "framework/node.h"
#include "model/items/item_components.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// An owned item, also of other players.
struct OwnedItemNode : Node {
  Has<OwnedMarker> Owned;
  Has<ItemLinkComponent> Link;
  Has<ItemHolder> Holder;
};

/// On a market item whose view model is filled.
struct ItemModelReadyComponent : PlainComponent {};

/// On an entity whose configuration describes a market item.
struct ConfiguredItemComponent : PlainComponent, SharedMarker {
  EntityId MarketId = 0;
  FIELDS(PlainComponent, MarketId)
};

}  // namespace game
