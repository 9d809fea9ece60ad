/*
 * Registers the data, group and markers of a slot and its two change events; SlotStockQuery and
 * SlotStockedEvent lack SharedMarker and are absent.
 */
#include "model/vehicle/slot_state.h"

namespace game {

REGISTER(SlotIndexComponent);
REGISTER(SlotIconComponent);
REGISTER(SlotChargesComponent);
REGISTER(SlotCooldownComponent);
REGISTER(SlotRateComponent);
REGISTER(SlotStockComponent);
REGISTER(SlotGroupComponent);
REGISTER(SlotUsableComponent);
REGISTER(SlotBlockedComponent);
REGISTER(SlotOverlayMarker);
REGISTER(SlotChangedEvent);
REGISTER(SlotRateChangedEvent);

}  // namespace game
