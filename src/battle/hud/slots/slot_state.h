#pragma once

#include "battle/hud/slots/slot_use.h"
#include "framework/group.h"
#include "services/loop/game_time.h"

namespace game {

// A slot: something that the player's vehicle can do. In the vehicle's group; the server decides all of it.

struct SlotIndexComponent : PlainComponent, SharedMarker {
  std::uint8_t Index = 0;  // its place on the screen, 0 to 6
  FIELDS(PlainComponent, Index)
};
struct SlotIconComponent : PlainComponent, SharedMarker {
  std::string Key;
  FIELDS(PlainComponent, Key)
};
struct SlotChargesComponent : PlainComponent, SharedMarker {
  int Max = 0, Charges = 0;
  FIELDS(PlainComponent, Max, Charges)
};
struct SlotCooldownComponent : PlainComponent, SharedMarker {
  int Duration = 0;  // ms
  GameTime Start;
  FIELDS(PlainComponent, Duration, Start)

  float Remaining() const { return static_cast<float>(Duration) / 1000 - (GameTime::Now() - Start); }
};
struct SlotRateComponent : PlainComponent, SharedMarker {
  float Factor = 1;  // speed of the cooldown
  FIELDS(PlainComponent, Factor)
};
/// How many are left; without any, charges and cooldown rest.
struct SlotStockComponent : PlainComponent, SharedMarker {
  std::int64_t Count = 0;
  FIELDS(PlainComponent, Count)
};
/// A slot with the items that it uses up. The key is the slot's id.
class SlotGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};
struct SlotUsableComponent : PlainComponent, SharedMarker {};
struct SlotBlockedComponent : PlainComponent, SharedMarker {};
struct SlotOverlayMarker : PlainComponent, SharedMarker {};  // something covers it

/// Its components have new values.
struct SlotChangedEvent : EcsEvent, SharedMarker {};
/// Its rate has.
struct SlotRateChangedEvent : EcsEvent, SharedMarker {};

/// Asks whether there is anything left to use.
struct SlotStockQuery : EcsEvent {
  bool HasStock = false;
};
struct SlotStockedEvent : EcsEvent {};  // there is

}  // namespace game
