/*
 * Registers the party's notice and slot types that carry SharedMarker; SlotRefreshRequestEvent
 * lacks it and is absent.
 */
#include "model/rooms/party_events.h"

namespace game {

REGISTER(NoticeListComponent);
REGISTER(NoticeListEvent);
REGISTER(ActiveOptionComponent);
REGISTER(SlotRefreshForwardEvent);
REGISTER(SlotSecondEvent);
REGISTER(SlotThirdEvent);
REGISTER(SlotStateEvent);

}  // namespace game
