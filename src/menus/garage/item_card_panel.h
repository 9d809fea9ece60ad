#pragma once

#include "framework/event.h"

namespace game {

/// Beside the grid of cards: its parts that depend on how it is opened.
class ItemCardPanel : public Behaviour {
 public:
  static constexpr std::int64_t LowBalance = 800;
  Ref<GameObject> Offer, Thanks, SpendMore;  // the last is hidden from a player with a low second balance
  FIELDS(Behaviour, Offer, Thanks, SpendMore)
};
/// Opens it, whoever it is sent to.
struct ItemCardPanelEvent : EcsEvent {
  Ref<ItemCardPanel> Panel;  // the answer
};

}  // namespace game
