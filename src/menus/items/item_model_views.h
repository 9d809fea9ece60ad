#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "menus/items/item_view_model.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On a panel or card that belongs to the entity of an item: the model of that item.
class ItemModelView : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
  std::shared_ptr<ItemViewModel> Model;
  std::shared_ptr<IEntity> OwnedItem() const { return Model ? Model->OwnedItem : nullptr; }
};
/// On a view: collects the models of items that arrive while the view is visible.
class ItemModelCollector : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
  ItemList Models;
};

/// An item in a list from the server. IdRemap replaces its keys.
struct ItemKeyEntry {
  EntityId PrimaryKey = 0;
  std::optional<EntityId> SecondaryKey;
  RECORD(PrimaryKey, SecondaryKey)
};
struct PendingItemList : PlainComponent, SharedMarker {
  std::vector<ItemKeyEntry> Entries;
  FIELDS(PlainComponent, Entries)
};
struct ItemListPair : PlainComponent, SharedMarker {
  std::vector<ItemKeyEntry> First, Second;  // secondary keys of First are not used
  FIELDS(PlainComponent, First, Second)
};
/// From the server: replaces the keys of items.
struct IdRemap : EcsEvent, SharedMarker {
  OrderedMap<EntityId, EntityId> PrimaryMap, SecondaryMap;
  FIELDS(EcsEvent, PrimaryMap, SecondaryMap)
};

}  // namespace game
