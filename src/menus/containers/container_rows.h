#pragma once

#include "framework/event.h"
#include "menus/items/container_models.h"

namespace platform {
class Text;
}

namespace game {

// On the entity of one group of a container's contents.
struct ContentRowMarker : PlainComponent {};
struct ContentRowOrder : PlainComponent {
  std::int32_t Order = 0;  // from 1 on; of the extra groups from 101 on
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
struct ContentRowReadyMarker : PlainComponent {};  // it has all the others

/// To an item of the market and a container that holds it: the item may join the container's group.
struct ContentGroupEvent : EcsEvent {
  EntityId ItemId = 0, Group = 0;
  FIELDS(EcsEvent, ItemId, Group)
};

/// The ways from an item to the screen of a container.
struct ContainerLinks {
  static IEntity* SourceOf(IEntity& marketItem);  // the container that it comes out of; may be none
  static void OpenSourceOf(IEntity& marketItem);  // nothing without one
  static void Open(std::shared_ptr<IEntity> container, bool isVariant, IEntity* target = nullptr);  // none: all of them
};

/// Amounts for the RowList on the same entity: the marked ones come first.
struct ContentAmountLists : PlainComponent, SharedMarker {
  std::vector<std::int32_t> Indicated, Marked;
  FIELDS(PlainComponent, Indicated, Marked)
};
struct ContentAmountTables : PlainComponent, SharedMarker {
  OrderedMap<EntityId, std::int32_t> Marked, Indicated;
  FIELDS(PlainComponent, Marked, Indicated)
};

/// One row of such a list. A LoadingIndicator and an EntityBehaviour stand beside it.
class AmountHolder : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Mark;
  Ref<Text> Label;
  FIELDS(Behaviour, Mark, Label)
  std::int32_t Amount = 0;
};
struct AmountRowFilledEvent : EcsEvent {};  // to the row's entity

/// A view of a container, with a ContentsHint below it.
class ContentsHintView : public Behaviour, public IComponent {
 public:
  EntityId ContainerId = 0;
  FIELDS(Behaviour, ContainerId)
  void SetHintActive(bool isActive);
};
/// Says that the container has contents to look at.
struct ContentsHint : Behaviour {};

}  // namespace game
