#pragma once

#include "framework/entity.h"
#include "net/protocol/shared_marker.h"

namespace game {

class AmountCaption;
class NumberedEntryView;
class QueryRowView;
class ValueBadge;

/// Creates a view for every entity with a SpawnedEntryMarker, the newest first.
class SpawnPlace : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab, Parent;
  FIELDS(Behaviour, Prefab, Parent)

  static Ref<GameObject> Spawn(IEntity& entity, const Ref<GameObject>& prefab, const Ref<GameObject>& parent);
  static void SpawnFirst(IEntity& entity, const Ref<GameObject>& prefab, const Ref<GameObject>& parent);
};
struct SpawnedEntryMarker : PlainComponent, SharedMarker {};

/// On the root of a view that a `SpawnPlace` creates. A part becomes visible when its entity has data for it. Parts can
/// be null if no entity has data for them.
class SpawnedView : public Behaviour, public IComponent {
 public:
  Ref<NumberedEntryView> CountCaption;
  Ref<ValueBadge> Badge;
  Ref<QueryRowView> QueryRow;
  Ref<AmountCaption> Amount;
  FIELDS(Behaviour, CountCaption, Badge, QueryRow, Amount)
};

struct SpawnCountData : PlainComponent, SharedMarker {
  float EndTime = 0;  // in game time; no countdown is shown for a time in the past
  std::int32_t Number = 0;
  std::string Name;  // shown instead of `Number` if not empty
  FIELDS(PlainComponent, EndTime, Number, Name)
};
struct SpawnQueryData : PlainComponent, SharedMarker {
  std::int64_t Amount = 0;
  std::string IconKey;
  FIELDS(PlainComponent, Amount, IconKey)
};
struct SpawnProgressData : PlainComponent, SharedMarker {
  std::int64_t Done = 0, Total = 0;
  FIELDS(PlainComponent, Done, Total)
};
struct SpawnAmountData : PlainComponent, SharedMarker {
  std::int64_t Amount = 0;
  std::int32_t Level = 0;  // the amount is complete if the level is above 2
  EntityId Item = 0;
  FIELDS(PlainComponent, Amount, Level, Item)
};

}  // namespace game
