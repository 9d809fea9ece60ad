#pragma once

#include <algorithm>

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// To an owned item: something about it is new.
struct ItemFlagEvent : EcsEvent {
  bool Value = true;
  FIELDS(EcsEvent, Value)
};
/// On the view of an item.
class NewItemMark : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Mark;
  FIELDS(Behaviour, Mark)
};

/// How far the player is in collecting something; on the market or on an owned item.
struct ItemCounterComponent : PlainComponent, SharedMarker {
  std::int32_t Total = 0, Done = 0;
  FIELDS(PlainComponent, Total, Done)
};
// Their entities are told the sum of those counters as a Fraction01.
struct MarketProgressIndicator : Behaviour, IComponent {};
struct OwnedProgressIndicator : Behaviour, IComponent {};

}  // namespace game
