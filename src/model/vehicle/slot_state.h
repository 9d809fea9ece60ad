#pragma once

#include "framework/group.h"
#include "model/vehicle/slot_use.h"
#include "services/loop/game_time.h"

namespace game {

// A slot is an entity for one module of a vehicle. It is in the vehicle's group, and the server controls it.

struct SlotIndexComponent : PlainComponent, SharedMarker {
  std::uint8_t Index = 0;  // place on the screen, 0 to 6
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
/// The number of items that are left. At 0, the display does not update the charges.
struct SlotStockComponent : PlainComponent, SharedMarker {
  std::int64_t Count = 0;
  FIELDS(PlainComponent, Count)
};
/// Connects a slot with the items that it uses up. The key is the slot's id.
class SlotGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};
struct SlotUsableComponent : PlainComponent, SharedMarker {};
struct SlotBlockedComponent : PlainComponent, SharedMarker {};
struct SlotOverlayMarker : PlainComponent, SharedMarker {};  // an overlay covers the slot

/// To a slot: its components have new values.
struct SlotChangedEvent : EcsEvent, SharedMarker {};
/// To a slot: its SlotRateComponent has a new value.
struct SlotRateChangedEvent : EcsEvent, SharedMarker {};

/// To a slot: asks whether it has any items left.
struct SlotStockQuery : EcsEvent {
  bool HasStock = false;
};
struct SlotStockedEvent : EcsEvent {};  // to a slot: it has items left

}  // namespace game
