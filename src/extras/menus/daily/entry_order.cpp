/*
 * Answers which of two rewards comes first in a daily entry by comparing their counts. The counts
 * come either from the entry's own component or from the row of a range table that matches its
 * key; both ways end in SendOrder, which replies to the same entry.
 */
#include "extras/menus/daily/entry_order.h"

#include "framework/system.h"

namespace game {

REGISTER(EntryCountsComponent);

namespace {

/// Orders two rewards: the reward with the higher count comes first.
class EntryOrderSystem : public EntityLookup {
 public:
  struct TableNode : Node {
    Has<EntryKeyComponent> Place;
    Has<EntryRangeTableComponent> Table;
  };

  EntryOrderSystem() {
    On<&EntryOrderSystem::CountsOrderFromComponent>();
    On<&EntryOrderSystem::CountsOrderFromRange>();
  }

  void CountsOrderFromComponent(EntryOrderRequestEvent& event, NodeWith<EntryCountsComponent>& entry) {
    SendOrder(entry.Its->Counts.value_or(ItemCounts()), entry, event);
  }
  void CountsOrderFromRange(EntryOrderRequestEvent& event, TableNode& entry) {
    // RowOf can return null; empty counts then give 0 for both rewards, so neither comes before
    // the other.
    const EntryRangeRow* row = entry.Table->RowOf(entry.Place->Key);
    SendOrder(row ? row->Items : ItemCounts(), entry, event);
  }

 private:
  static std::int32_t CountFor(const ItemCounts& counts, EntityId id) {
    return counts.Contains(id) ? counts.At(id) : 0;
  }

  void SendOrder(const ItemCounts& counts, const Node& target, const EntryOrderRequestEvent& request) {
    EntryOrderEvent order;
    // The lower number comes first, so the counts are negated: counts 5 and 2 become -5 and -2,
    // which puts the first reward ahead. An id without a count gives 0 and comes after any
    // positive count.
    order.First = WrapMul(-1, CountFor(counts, request.First));
    order.Second = WrapMul(-1, CountFor(counts, request.Second));
    ScheduleEventOnNode(order, target);
  }
};
INSTALL("EntryFeatureInstaller.Install", 4, EntryOrderSystem);

}  // namespace

}  // namespace game
