/*
 * Creates one entity for each group of a container's contents, and puts these rows, the container
 * and the items it can give into a common entity group. Through that group an item's container can
 * be found again, which the link functions use to open its screen. Items and containers may arrive
 * in either order, so joining goes through a scheduled request, sent when rows are built and when
 * an item becomes ready. A single handler decides on these requests. When a container goes away,
 * its items are offered to the others that list them.
 */
#include "menus/containers/container_rows.h"

#include <algorithm>

#include "framework/engine/event_dispatch.h"
#include "framework/nodes/part_of.h"
#include "framework/system.h"
#include "menus/items/item_collections.h"
#include "menus/navigation/link_kind.h"
#include "model/items/item_components.h"

namespace game {

namespace {

struct ContainerNode : Node {
  Has<ContainerContentsComponent> Contents;
  Has<ContainerGroupComponent> Group;
  Has<CategoryMarker5> IsContainer;
};
using RowNode = NodeWith<ContentRowReadyMarker>;
using Rows = Joined<ContainerGroupComponent, NodeList<RowNode>>;

/// Creates an entity for each row of a container's contents, and joins the items to their container.
class ContentRowsSystem : public EntityLookup {
 public:
  // Main rows count 1, 2, 3 and extra rows 101, 102, so the extra rows sort last as long as the
  // main list has at most 100 groups.
  static constexpr int ExtraOrder = 100;
  struct ItemNode : Node {
    Has<ItemTextComponent> Text;
    Lacks<CategoryMarker5> IsNoContainer;  // containers have their own group
  };
  // The component that completes the node is a parameter, so an item that becomes always listed
  // later is offered again and can still change its container.
  template <class Last>
  struct ArrivedNode : ItemNode {
    Has<ItemModelReadyComponent> Ready;  // by now it is known whether the item is a container
    Has<Last> Its;
  };

  ContentRowsSystem() {
    On<&ContentRowsSystem::BuildAllRows>();
    On<&ContentRowsSystem::DeleteRows>();
    On<&ContentRowsSystem::Regroup>();
    On<&ContentRowsSystem::OfferGroups>();
  }

  void BuildAllRows(ComponentAddedEvent&, ContainerNode& container, Rows rows) {
    // Existing rows mean that the container was already handled; a second pass would duplicate
    // them.
    if (!rows.empty()) return;
    BuildRows(container, container.Contents->Main, false);
    BuildRows(container, container.Contents->Extra, true);
  }
  void DeleteRows(ComponentRemovedEvent&, ContainerNode& container, All<NodeList<ContainerNode>> containers) {
    // Everything is collected before anything changes, since the deletions alter the groups being
    // walked. The shared pointers keep the entities alive meanwhile.
    std::vector<std::shared_ptr<IEntity>> rows, items;
    for (RowNode& row : GroupNodesOfType<ContainerGroupComponent, RowNode>(*container.Entity))
      rows.push_back(row.Entity->Share());
    for (ItemNode& item : GroupNodesOfType<ContainerGroupComponent, ItemNode>(*container.Entity))
      items.push_back(item.Entity->Share());
    for (auto& row : rows) DeleteEntity(*row);
    for (auto& item : items) {  // another container may also contain the item
      // The item leaves first, so that it counts as free when the request of another container
      // arrives.
      item->RemoveComponentOf<ContainerGroupComponent>();
      for (ContainerNode& other : containers) {
        if (other.Entity != container.Entity && Holds(other, item->Id())) OfferGroup(other, item->Id());
      }
    }
  }

  /// An item stays with its first container. An always listed item moves to the container with the fewest groups, which
  /// gives the item most often.
  void Regroup(ContentGroupEvent& request, ItemNode& item, ContainerNode& container) {
    if (request.ItemId != item.Entity->Id()) return;
    if (IEntity* source = ContainerLinks::SourceOf(*item.Entity)) {
      if (!item.Entity->HasComponentOf<AlwaysListedMarker>()) return;
      // If the current container has 3 main groups, one with 2 takes the item over, while one with
      // 3 or 4 does not. Because equal sizes change nothing, a repeated request from the same
      // container has no effect.
      if (container.Contents->Main.size() >= PartOf<ContainerContentsComponent>(*source).Main.size()) return;
    }
    // The item can still carry a group although no container was found, for example when the rows
    // of that group are gone.
    item.Entity->RemoveComponentIfPresent<ContainerGroupComponent>();
    item.Entity->JoinGroup<ContainerGroupComponent>(request.Group);
  }
  /// Joins an item that arrived after its container.
  void OfferGroups(ComponentAddedEvent&, AnyOf<ArrivedNode<ItemTextComponent>, ArrivedNode<AlwaysListedMarker>> item,
                   All<NodeList<ContainerNode>> containers) {
    for (ContainerNode& container : containers) {
      if (Holds(container, item.Entity->Id())) OfferGroup(container, item.Entity->Id());
    }
  }

 private:
  static bool Holds(const ContainerNode& container, EntityId item) {
    const auto lists = [=](const ContentGroup& group) {
      return std::ranges::count(group.Entries, item, &ContentEntry::ItemId) > 0;
    };
    return std::ranges::any_of(container.Contents->Main, lists) ||
           std::ranges::any_of(container.Contents->Extra, lists);
  }

  void BuildRows(ContainerNode& container, const std::vector<ContentGroup>& groups, bool isExtra) {
    int order = isExtra ? ExtraOrder : 0;
    for (const ContentGroup& group : groups) {
      IEntity& row = CreateEntity("Container row");
      row.AddComponentOf<ContentRowMarker>();
      row.AddComponentOf<ContentRowOrder>([&](auto& place) { place.Order = ++order; });
      if (isExtra) row.AddComponentOf<ExtraRowMarker>();
      row.AddComponentOf<ContentRowContainer>([&](auto& owner) { owner.Container = container.Entity->Id(); });
      AddContent(row, group);
      row.AddComponentOf<ContentRowReadyMarker>();
      container.Group->AddTo(row);
      for (const ContentEntry& entry : group.Entries) OfferGroup(container, entry.ItemId);
    }
  }

  static void AddContent(IEntity& row, const ContentGroup& group) {
    if (group.Entries.size() == 1) {
      row.AddComponentOf<SingleContentComponent>([&](auto& content) {
        content.ItemId = group.Entries.front().ItemId;
        content.CaptionKey = group.CaptionKey;
      });
      return;
    }
    // A group without entries also ends up here, with an empty list.
    row.AddComponentOf<MultiContentComponent>([&](auto& content) {
      content.Entries = group.Entries;
      content.CaptionKey = group.CaptionKey;
    });
  }

  void OfferGroup(ContainerNode& container, EntityId item) {
    // An item that has not arrived yet is skipped; `OfferGroups` sends the request once it is
    // ready.
    if (!HasEntity(item)) return;
    ContentGroupEvent request;
    request.ItemId = item;
    request.Group = container.Group->Key;
    // The request is attached to both entities, because `Regroup` needs the item and the container
    // together.
    NewEvent(request).Attach(GetEntityById(item)).AttachNode(container).Schedule();
  }
};
INSTALL("MenuScreensInstaller.Install", 500, ContentRowsSystem);

}  // namespace

IEntity* ContainerLinks::SourceOf(IEntity& marketItem) {
  // Goes from the item to a finished row of its group, and from that row to the container. A
  // container whose rows are not built yet is therefore not found.
  RowNode* row = IEngine::GroupNodesOfType<ContainerGroupComponent, RowNode>(marketItem).First();
  ContainerNode* container =
      row ? IEngine::GroupNodesOfType<ContainerGroupComponent, ContainerNode>(*row->Entity).First() : nullptr;
  return container ? container->Entity : nullptr;
}

void ContainerLinks::OpenSourceOf(IEntity& marketItem) {
  if (IEntity* container = SourceOf(marketItem)) Open(container->Share(), false);
}

void ContainerLinks::Open(std::shared_ptr<IEntity> container, bool isVariant, IEntity* target) {
  OpenLinkEvent link;
  link.Kind = &LinkKind::Of(isVariant ? LinkKind::VariantContainer : LinkKind::Container);
  link.Entity = std::move(container);
  EventDispatch::Schedule(link, target);
}

}  // namespace game
