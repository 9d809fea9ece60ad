#pragma once

#include <algorithm>

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/ui/image.h"
#include "platform/ui/text.h"
#include "ui/text/localization.h"

namespace game {

/// To an owned item: shows or hides the mark of a new item.
struct ItemFlagEvent : EcsEvent {
  bool Value = true;
  FIELDS(EcsEvent, Value)
};
/// On the view of an item: the mark of a new item.
class NewItemMark : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Mark;
  FIELDS(Behaviour, Mark)
};

/// On a market item or an owned item: how much of a collection the player has.
struct ItemCounterComponent : PlainComponent, SharedMarker {
  std::int32_t Total = 0, Done = 0;
  FIELDS(PlainComponent, Total, Done)
};
// An entity with an indicator gets the total progress of all market items or all owned items, as a Fraction01.
class MarketProgressIndicator : public Behaviour, public IComponent {
 public:
  Ref<Image> Bar;
  Ref<Text> Caption;
  LocalizedKey CaptionKey;  // contains "{0}" for the percentage
  FIELDS(Behaviour, Bar, Caption, CaptionKey)
};
struct OwnedProgressIndicator : Behaviour, IComponent {};

}  // namespace game
