#pragma once

#include "menus/items/item_view_model.h"

namespace game {

/// Collections of items that screens list.
enum class ItemSet {
  Hulls,
  Weapons,
  HullPaints,
  WeaponPaints,
  Containers,
  Boosts,
  Modules,
  SlotsForSale,
  SlotsByLevel,
  ProgressItems,
  Count
};

/// Keeps one view model for each market item. This service is filled by EntityCollectionSystem.
class ItemModelProvider {
 public:
  /// Returns the model of a market item, or null if the model is not a T. Creates a missing model as a T, and replaces
  /// a plain ItemViewModel by a T.
  template <class T>
  std::shared_ptr<T> Get(EntityId marketItem) {
    auto& model = ViewModels[marketItem];
    if (!model || (ClassOf(*model).Rtti == typeid(ItemViewModel) && !dynamic_cast<T*>(model.get())))
      model = std::make_shared<T>();
    return std::dynamic_pointer_cast<T>(model);
  }
  /// Returns the model of any kind. Creates a plain ItemViewModel if the item has no model. Returns null if there is
  /// neither a model nor an entity.
  std::shared_ptr<ItemViewModel> GetOrCreate(EntityId marketItem);
  std::shared_ptr<ItemViewModel> GetOrCreateFor(IEntity& item);    // takes a market item or an owned item
  std::shared_ptr<ItemViewModel> Find(EntityId marketItem) const;  // null if the item has no model

  ItemViewModel& At(EntityId marketItem);  // throws NullReferenceError instead of returning null

  void Add(ItemSet set, const std::shared_ptr<ItemViewModel>& model) { Of(set).Add(model); }
  void Remove(ItemSet set, const std::shared_ptr<ItemViewModel>& model) { Of(set).Remove(model); }
  ItemList List(ItemSet set) const { return sets[static_cast<int>(set)].Values(); }
  ItemList ItemSetA1() const { return List(ItemSet::Hulls); }
  ItemList ItemSetA2() const { return List(ItemSet::Weapons); }
  ItemList ItemSetB1() const { return List(ItemSet::HullPaints); }
  ItemList ItemSetB2() const { return List(ItemSet::WeaponPaints); }
  ItemList ItemSetC() const { return List(ItemSet::Containers); }
  ItemList ItemSetD() const { return List(ItemSet::Boosts); }
  ItemList ItemSetE() const { return List(ItemSet::Modules); }  // each an UpgradableItemViewModel
  ItemList ItemSetF1() const { return List(ItemSet::SlotsForSale); }
  ItemList ItemSetF2() const { return List(ItemSet::SlotsByLevel); }
  ItemList ItemSetG() const { return List(ItemSet::ProgressItems); }

  OrderedMap<EntityId, std::shared_ptr<ItemViewModel>> ViewModels;

 private:
  using Set = OrderedSet<std::shared_ptr<ItemViewModel>>;
  Set& Of(ItemSet set) { return sets[static_cast<int>(set)]; }

  std::array<Set, static_cast<int>(ItemSet::Count)> sets;
};

}  // namespace game
