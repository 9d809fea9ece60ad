#pragma once

#include "menus/containers/container_rows.h"

namespace platform {
class Text;
}

namespace game {

// Amounts for the RowList on the same entity. `Marked` amounts come first and get a mark. `Indicated` amounts get a
// loading indicator.
struct ContentAmountLists : PlainComponent, SharedMarker {
  std::vector<std::int32_t> Indicated, Marked;
  FIELDS(PlainComponent, Indicated, Marked)
};
struct ContentAmountTables : PlainComponent, SharedMarker {
  OrderedMap<EntityId, std::int32_t> Marked, Indicated;
  FIELDS(PlainComponent, Marked, Indicated)
};

/// On each row of a RowList that shows amounts. The row also needs a LoadingIndicator and an EntityBehaviour.
class AmountHolder : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Mark;
  Ref<Text> Label;
  FIELDS(Behaviour, Mark, Label)
  std::int32_t Amount = 0;
};

struct AmountRowFilledEvent : EcsEvent {};  // to the entity of a row whose Amount has changed

/// On the view of a container: shows the ContentsHint on a child object if the container has contents.
class ContentsHintView : public Behaviour, public IComponent {
 public:
  EntityId ContainerId = 0;
  FIELDS(Behaviour, ContainerId)
  void SetHintActive(bool isActive);
};
/// On the child object that a ContentsHintView shows.
struct ContentsHint : Behaviour {};

}  // namespace game
