#pragma once

#include "framework/entity.h"
#include "framework/nodes/part_of.h"
#include "net/protocol/shared_marker.h"

namespace game {

class KeyedItemList;

struct OrderMarkComponent : PlainComponent, SharedMarker {};  // sorted first
struct OrderLateComponent : PlainComponent, SharedMarker {};  // only with an OrderMarkComponent: sorted last
struct OrderKeyComponent : PlainComponent, SharedMarker {
  std::int32_t Key = 0;
  FIELDS(PlainComponent, Key)
};

/// Sorts rows by the marks and keys of their entities.
struct EntityViewComparer {
  static int Compare(const IEntity* a, const IEntity* b);  // returns 0 if either is null
  static void SortList(KeyedItemList& list);               // the data of each row is an entity
  static bool HasMark(const IEntity& entity) { return entity.HasComponentOf<OrderMarkComponent>(); }
  static bool HasLate(const IEntity& entity) { return entity.HasComponentOf<OrderLateComponent>(); }
  static int KeyOf(const IEntity& entity) { return PartOf<OrderKeyComponent>(entity).Key; }
};

}  // namespace game
