#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/core/boxed.h"

namespace game {

struct IdListEvent : EcsEvent, SharedMarker {
  IdListEvent() = default;
  explicit IdListEvent(OrderedSet<EntityId> ids) : Ids(std::move(ids)) {}
  explicit IdListEvent(const std::vector<EntityId>& ids) {
    for (EntityId id : ids) Ids.Add(id);
  }
  OrderedSet<EntityId> Ids;
  FIELDS(EcsEvent, Ids)
};

/// The same about one entity.
struct IdListTargetEvent : IdListEvent {
  IdListTargetEvent() = default;
  template <class Ids>
  IdListTargetEvent(EntityId target, const Ids& ids) : IdListEvent(ids), Target(target) {}
  EntityId Target = 0;
  FIELDS(IdListEvent, Target)
};

/// What a list shows of an entry.
struct EntryRecord {
  std::int64_t Date = 0;  // ticks
  Boxed Value1, Value2, Value3, Value4, Value5, Value6, Value7;
  bool IsMarked = false;
  Boxed Value8, Value9;
  std::int32_t Number = 0;

  std::string ToText() const {  // all but the seventh value
    return FormatText("{0}: {1} {2} {3} {4} {5} {6} [{7}] {8} {9} ({10})", FormatDate(Date, "yyyy-MM-dd HH:mm:ss"),
                      Value1, Value2, Value3, Value4, Value5, Value6, IsMarked, Value8, Value9, Number);
  }
};

}  // namespace game
