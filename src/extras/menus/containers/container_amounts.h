#pragma once

#include "menus/containers/container_rows.h"

namespace game {

/// Amounts for the RowList on the same entity. Marked amounts come first.
struct ContentAmountLists : PlainComponent, SharedMarker {
  std::vector<std::int32_t> Indicated, Marked;
  FIELDS(PlainComponent, Indicated, Marked)
};
struct ContentAmountTables : PlainComponent, SharedMarker {
  OrderedMap<EntityId, std::int32_t> Marked, Indicated;
  FIELDS(PlainComponent, Marked, Indicated)
};

struct AmountRowFilledEvent : EcsEvent {};  // to the entity of a row whose Amount has changed

/// A view of a container, with a ContentsHint below it.
class ContentsHintView : public Behaviour, public IComponent {
 public:
  EntityId ContainerId = 0;
  FIELDS(Behaviour, ContainerId)
  void SetHintActive(bool isActive);
};
/// On an object that is visible if the container has contents.
struct ContentsHint : Behaviour {};

}  // namespace game
