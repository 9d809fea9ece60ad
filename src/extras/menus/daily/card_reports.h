#pragma once

#include <algorithm>

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

// Reports of cards to the `CardStateSet`.

struct CardStepsMarker : PlainComponent, SharedMarker {};  // the card reports its steps to the CardStateSet

/// On a card: the record of its latest report. Cards from the configuration have a record before their first report.
struct CardStepComponent : PlainComponent {
  std::int32_t Percent = 100, Reserved = 0;  // never change, and no code reads them
};
struct CardNameComponent : PlainComponent {
  std::string Name;
};

struct ConfiguredCardMarker : PlainComponent {};  // the configuration names this card
struct CardsPresentMarker : PlainComponent {};    // on the `CardStateSet`, from the first time that it is complete
struct CardsSettledMarker : PlainComponent {};    // on the `CardStateSet`, from half a second after it is complete

// To the CardStateSet.
struct CardStateCompleteEvent : EcsEvent {};
struct CardsPresentEvent : EcsEvent {};
struct CardsSettledEvent : EcsEvent {};

/// Collects the reports about a card. The set is complete when all expected reports have arrived.
struct CardStateSet : PlainComponent {
  std::int32_t Flags = 0, ExpectedMask = 7;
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

// Settings with default values. No code reads them.

struct TripleIndex {
  std::int32_t First = 1, Second = 2, Third = 3;
  RECORD(First, Second, Third)
};
struct FadeTimings {
  float Hold = 0.5f, FadeIn = 0.2f, FadeOut = 0.2f;  // seconds
  RECORD(Hold, FadeIn, FadeOut)
};

}  // namespace game
