#pragma once

#include "framework/event.h"
#include "menus/items/container_models.h"

namespace game {

// On the entity of a row, which is one group of a container's contents.
struct ContentRowMarker : PlainComponent {};
struct ContentRowOrder : PlainComponent {
  std::int32_t Order = 0;  // starts at 1, for extra groups at 101
  FIELDS(PlainComponent, Order)
};
struct ExtraRowMarker : PlainComponent {};
struct ContentRowContainer : PlainComponent {
  EntityId Container = 0;
  FIELDS(PlainComponent, Container)
};
struct SingleContentComponent : PlainComponent {
  EntityId ItemId = 0;
  std::string CaptionKey;
  FIELDS(PlainComponent, ItemId, CaptionKey)
};
struct MultiContentComponent : PlainComponent {
  std::vector<ContentEntry> Entries;
  std::string CaptionKey;
  FIELDS(PlainComponent, Entries, CaptionKey)
};
struct ContentRowReadyMarker : PlainComponent {};  // added last, when the row has all other components

/// To a market item and a container that contains the item: the item may join the container's group.
struct ContentGroupEvent : EcsEvent {
  EntityId ItemId = 0, Group = 0;
  FIELDS(EcsEvent, ItemId, Group)
};

/// Finds the container of an item, and opens the screen of a container.
struct ContainerLinks {
  static IEntity* SourceOf(IEntity& marketItem);  // the container that gives the item; may be null
  static void OpenSourceOf(IEntity& marketItem);  // does nothing if no container gives the item
  // A null container opens the list of all containers.
  static void Open(std::shared_ptr<IEntity> container, bool isVariant, IEntity* target = nullptr);
};

}  // namespace game
