#pragma once

#include "framework/event.h"

namespace game {

/// On the same object as the ItemCardGrid: parts that are shown or hidden each time the popup opens.
class ItemCardPanel : public Behaviour {
 public:
  static constexpr std::int64_t LowBalance = 800;
  Ref<GameObject> Offer, Thanks, SpendMore;  // `SpendMore` is hidden from players with at most `LowBalance` gems
  FIELDS(Behaviour, Offer, Thanks, SpendMore)
};
/// Opens the panel. Any entity can receive the event.
struct ItemCardPanelEvent : EcsEvent {
  Ref<ItemCardPanel> Panel;  // the opened panel, set by the handler
};

}  // namespace game
