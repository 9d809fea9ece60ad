#pragma once

#include "framework/event.h"
#include "model/items/item_components.h"
#include "ui/lists/typed_entity_ref.h"

namespace game {

// Events that buttons send to the entity of their panel or card.
struct ItemRequestRelayOpenContainersEvent : EcsEvent {};
struct ItemRequestRelayOpenContainerEvent : EcsEvent {};  // the entity is a container
struct ItemRequestRelayMountInSlotEvent : EcsEvent {};    // the entity is a slot, with an ItemModelView
struct ItemRequestRelayMountEvent : EcsEvent {};          // the entity has an ItemModelView
struct ItemRequestRelayListItemsEvent : EcsEvent {};

/// Requests a screen that lists the items of the entity's EntityListComponent.
struct EntityListRequestEvent : TypedEntityRefOf<EntityListComponent, 1> {};

/// Adds a button for each ItemRequestRelay event.
void BuildItemRequestButtons(GameObject& row);

}  // namespace game
