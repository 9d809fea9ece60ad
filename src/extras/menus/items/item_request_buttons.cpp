/*
 * Connects a row of buttons to requests about items. A button sends its relay event to the entity
 * of its panel or card, and the system here answers with a link, a mount event or a new list
 * entity. The relay events carry no data, so the handlers take what they need from the entity that
 * received them.
 */
#include "extras/menus/items/item_request_buttons.h"

#include <algorithm>

#include "framework/system.h"
#include "menus/items/item_model_views.h"
#include "menus/navigation/link_kind.h"
#include "model/items/item_events.h"
#include "model/items/module_components.h"
#include "ui/input/entity_event_trigger.h"

namespace game {
namespace {

/// Turns clicks on item panels into requests to open a screen or mount an item.
class ItemRequestRelaySystem : public EntityLookup {
 public:
  ItemRequestRelaySystem() {
    On<&ItemRequestRelaySystem::OpenContainers>();
    On<&ItemRequestRelaySystem::MountInSlot>();
    On<&ItemRequestRelaySystem::OpenContainer>();
    On<&ItemRequestRelaySystem::Mount>();
    On<&ItemRequestRelaySystem::ListItems>();
  }

  // The null container makes a link that names no particular container, unlike OpenContainer,
  // which passes its own entity.
  void OpenContainers(ItemRequestRelayOpenContainersEvent&, Node& panel) { OpenLink(panel, nullptr); }
  void OpenContainer(ItemRequestRelayOpenContainerEvent&, Node& container) {
    OpenLink(container, container.Entity->Share());
  }
  void MountInSlot(ItemRequestRelayMountInSlotEvent&, NodeWith<SlotComponent>& slot,
                   Self<NodeWith<ItemModelView>> card) {
    // The event goes to both the item and the slot, so its receiver knows what to mount and where.
    // A card without an owned item sends nothing.
    if (auto item = card->Its->OwnedItem()) NewEventOfType<SlotMountEvent>().Attach(item).AttachNode(slot).Schedule();
  }
  void Mount(ItemRequestRelayMountEvent&, NodeWith<ItemModelView>& card) {
    if (auto item = card.Its->OwnedItem()) NewEventOfType<MountItemEvent>().Attach(item).Schedule();
  }

  void ListItems(ItemRequestRelayListItemsEvent&, Node&, All<NodeList<NodeWith<OwnedMarker>>> items) {
    std::vector<std::shared_ptr<IEntity>> entities;
    // Share gives the list its own reference to each item, which outlasts the nodes of this call.
    for (Node& item : items) entities.push_back(item.Entity->Share());
    IEntity& list = CreateEntity("Item list");
    // The component is added before the request is scheduled, because the request refers to the
    // entity through its EntityListComponent.
    list.AddComponentOf<EntityListComponent>([&](auto& listed) { listed.Entities = std::move(entities); });
    list.AddComponentOf<LocalOnlyComponent>();
    EntityListRequestEvent request;
    request.Bind(list.Share(), true);
    ScheduleEvent(request, list);
  }

 private:
  void OpenLink(const Node& asked, std::shared_ptr<IEntity> container) {
    OpenLinkEvent link;
    // The link stores a pointer, so the LinkKind must outlive the event.
    link.Kind = &LinkKind::Of(LinkKind::Container);
    link.Entity = std::move(container);
    ScheduleEventOnNode(link, asked);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, ItemRequestRelaySystem);

}  // namespace

// Both mount buttons show the same text key; only their names and events tell them apart.
void BuildItemRequestButtons(GameObject& row) {
  EntityEvents::AddButton<ItemRequestRelayOpenContainersEvent>(row, "Containers", "items.containers");
  EntityEvents::AddButton<ItemRequestRelayOpenContainerEvent>(row, "Container", "items.category.container");
  EntityEvents::AddButton<ItemRequestRelayMountInSlotEvent>(row, "MountInSlot", "items.mount");
  EntityEvents::AddButton<ItemRequestRelayMountEvent>(row, "Mount", "items.mount");
  EntityEvents::AddButton<ItemRequestRelayListItemsEvent>(row, "List", "items.belongings");
}

}  // namespace game
