#pragma once

#include <algorithm>

#include "framework/event.h"
#include "menus/items/item_view_model.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// Collects what is reported about a card until all that is expected has come.
struct CardStateSet : PlainComponent, SharedMarker {
  std::int32_t Flags = 0, ExpectedMask = 7;
  FIELDS(PlainComponent, Flags, ExpectedMask)
  std::vector<std::shared_ptr<IComponent>> Items;
  bool Done = false;

  void Add(std::shared_ptr<IComponent> card, std::int32_t flags) {
    Flags |= flags;
    Items.push_back(std::move(card));
  }
  bool Contains(const IComponent* card) const {
    return std::ranges::any_of(Items, [&](auto& item) { return item.get() == card; });
  }
  bool IsMaskComplete() const { return ExpectedMask == Flags; }
  bool HasFlags1And4() const { return (Flags & 5) == 5; }
};

struct TripleIndex {
  std::int32_t First = 1, Second = 2, Third = 3;
  RECORD(First, Second, Third)
};
struct FadeTimings {
  float Hold = 0.5f, FadeIn = 0.2f, FadeOut = 0.2f;  // seconds
  RECORD(Hold, FadeIn, FadeOut)
};

/// To an item: among those of its category it is the one to look at.
struct ItemCardEvent : EcsEvent {};
struct ItemCardSystem {
  static void SendCardEvent(IEntity& item);
};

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

/// On an item of the market that has a configuration: the id of the folder in which that stands.
struct PreviewKindComponent : PlainComponent {
  std::int64_t Kind = 0;
  FIELDS(PlainComponent, Kind)
};
/// On a view whose items keep their highlight while the others lose it.
class HighlightHoldComponent : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
  ItemList Items;
};
struct PinnedItemMarker : PlainComponent, SharedMarker {};  // on an item that is looked at in place of the mounted one

/// Leads the highlights back to the mounted items.
struct PreviewKindEvent : EcsEvent {
  std::int64_t Kind = 0;      // its items stay as they are
  EntityId ReleasedHold = 0;  // this entity holds nothing
};

}  // namespace game
