/*
 * Sorts list rows by the group of their entity and then by ascending key.
 */
#include "extras/menus/lists/entity_order.h"

#include "ui/lists/list_row.h"

namespace game {

REGISTER(OrderMarkComponent);
REGISTER(OrderLateComponent);
REGISTER(OrderKeyComponent);

int EntityViewComparer::Compare(const IEntity* a, const IEntity* b) {
  if (!a || !b) return 0;
  // Group 0 has only the mark, group 1 lacks it and group 2 has both marks. A late mark alone
  // therefore still gives group 1.
  auto groupOf = [](const IEntity& entity) { return !HasMark(entity) ? 1 : HasLate(entity) ? 2 : 0; };
  const auto order = groupOf(*a) != groupOf(*b) ? groupOf(*a) <=> groupOf(*b) : KeyOf(*a) <=> KeyOf(*b);
  return order < 0 ? -1 : order > 0;
}

void EntityViewComparer::SortList(KeyedItemList& list) {
  auto entityOf = [](const Ref<VirtualListRow>& row) {
    // A row with other data yields null, which Compare treats as equal.
    return row->Data.Is<std::shared_ptr<IEntity>>() ? row->Data.As<std::shared_ptr<IEntity>>().get() : nullptr;
  };
  list.Sort([&](const auto& a, const auto& b) { return Compare(entityOf(a), entityOf(b)); });
}

}  // namespace game
