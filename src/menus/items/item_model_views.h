#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "menus/items/item_view_model.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On a panel or card that is about an item: gets the model of the item whose entity it joins.
class ItemModelView : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
  std::shared_ptr<ItemViewModel> Model;
  std::shared_ptr<IEntity> OwnedItem() const { return Model ? Model->OwnedItem : nullptr; }
};
/// On a view: gathers the models of the items that arrive while it shows.
class ItemModelCollector : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
  ItemList Models;
};

/// An item by its keys.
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
  std::vector<ItemKeyEntry> First, Second;  // of the first only the primary keys count
  FIELDS(PlainComponent, First, Second)
};
/// From the server: items have other keys from now on.
struct IdRemap : EcsEvent, SharedMarker {
  OrderedMap<EntityId, EntityId> PrimaryMap, SecondaryMap;
  FIELDS(EcsEvent, PrimaryMap, SecondaryMap)
};

}  // namespace game
