#pragma once

#include "framework/entity.h"
#include "menus/items/item_view_model.h"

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

}  // namespace game
