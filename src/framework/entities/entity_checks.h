#pragma once

#include "framework/system.h"

namespace game {

/// Tests which components an entity has. With an id, returns false if no such entity exists.
struct EntityChecks {
  template <class... Components>
  static bool HasAll(EntityId id) {
    return EntityLookup::HasEntity(id) && (EntityLookup::GetEntityById(id).HasComponentOf<Components>() && ...);
  }
  /// Adds `Added` if the entity lacks it. Returns whether the entity has any of `Others`.
  template <class Added, class... Others>
  static bool Ensure(IEntity& entity) {
    entity.AddComponentIfAbsent<Added>();
    return (entity.HasComponentOf<Others>() || ...);
  }
  template <class Added, class... Others>
  static bool Ensure(EntityId id) {
    return EntityLookup::HasEntity(id) && Ensure<Added, Others...>(EntityLookup::GetEntityById(id));
  }
  /// Adds `Added` if the entity has all of `Others`. Returns whether the entity has `Added` now.
  template <class Added, class... Others>
  static bool AddWhere(EntityId id) {
    if (!HasAll<Others...>(id)) return false;
    IEntity& entity = EntityLookup::GetEntityById(id);
    entity.AddComponentIfAbsent<Added>();
    return entity.HasComponentOf<Added>();
  }
  /// Writes a value into the item that a service keeps for an entity, and adds the item to a list:
  /// `CollectItem<&Prices::ItemOf, &PriceItem::Amount>(*prices, entity, 5, changed);`
  template <auto ItemOf, auto Value, class Service, class T, class Item>
  static void CollectItem(Service& service, const IEntity& entity, T value, std::vector<Item*>& items) {
    Item& item = (service.*ItemOf)(entity.Id());
    item.*Value = std::move(value);
    items.push_back(&item);
  }
};

}  // namespace game
