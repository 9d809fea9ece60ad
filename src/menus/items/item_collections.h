#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "framework/node.h"
#include "model/items/item_components.h"
#include "net/protocol/shared_marker.h"
#include "ui/lists/typed_entity_ref.h"

namespace game {

/// An item that somebody has.
struct OwnedItemNode : Node {
  Has<OwnedMarker> Owned;
  Has<ItemLinkComponent> Link;
  Has<ItemHolder> Holder;
};

/// On an item of the market whose view model is filled.
struct ItemModelReadyComponent : PlainComponent {};

/// On an entity whose configuration describes an item of the market.
struct ConfiguredItemComponent : PlainComponent, SharedMarker {
  EntityId MarketId = 0;
  FIELDS(PlainComponent, MarketId)
};

// What buttons send to the entity of their panel or card.
struct ItemRequestRelayOpenContainersEvent : EcsEvent {};
struct ItemRequestRelayOpenContainerEvent : EcsEvent {};  // the entity is a container
struct ItemRequestRelayMountInSlotEvent : EcsEvent {};    // the entity is a slot, with an ItemModelView
struct ItemRequestRelayMountEvent : EcsEvent {};          // with an ItemModelView
struct ItemRequestRelayListItemsEvent : EcsEvent {};

/// Asks for a screen that lists the items of its entity's EntityListComponent.
struct EntityListRequestEvent : TypedEntityRefOf<EntityListComponent, 1> {};

/// A row of those buttons.
void BuildItemRequestButtons(GameObject& row);

}  // namespace game
