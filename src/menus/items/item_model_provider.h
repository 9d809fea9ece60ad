#pragma once

#include "menus/items/item_view_model.h"

namespace game {

/// The collections that the screens list.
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

/// The view models of all items, one for each item of the market. A service; EntityCollectionSystem fills it.
class ItemModelProvider {
 public:
  /// The model of a market item, made as a T when it has none yet, or a plain one from before its kind was known. None
  /// when it has one of another kind.
  template <class T>
  std::shared_ptr<T> Get(EntityId marketItem) {
    auto& model = ViewModels[marketItem];
    if (!model || (ClassOf(*model).Rtti == typeid(ItemViewModel) && !dynamic_cast<T*>(model.get())))
      model = std::make_shared<T>();
    return std::dynamic_pointer_cast<T>(model);
  }
  /// Of whatever kind it is. An entity that is of no known kind gets a plain model, an id without an entity none.
  std::shared_ptr<ItemViewModel> GetOrCreate(EntityId marketItem);
  std::shared_ptr<ItemViewModel> GetOrCreateFor(IEntity& item);    // of the market, or owned
  std::shared_ptr<ItemViewModel> Find(EntityId marketItem) const;  // makes none

  ItemViewModel& At(EntityId marketItem);  // NullReferenceError in place of none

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
