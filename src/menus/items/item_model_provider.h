#pragma once

#include "menus/items/item_view_model.h"

namespace game {

/// The view models of all items, one for each item of the market.
class ItemModelProvider {
 public:
  using ItemList = std::vector<std::shared_ptr<ItemViewModel>>;

  virtual ~ItemModelProvider() = default;
  virtual std::shared_ptr<ItemViewModel> GetOrCreate(EntityId marketItem) = 0;
  virtual ItemList ItemSetA1() const = 0;  // hulls
  virtual ItemList ItemSetA2() const = 0;  // weapons
};

}  // namespace game
