#pragma once

#include "framework/event.h"
#include "model/items/item_components.h"
#include "ui/lists/typed_entity_ref.h"

namespace game {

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
