/*
 * Registers the data of room members and the group that connects them.
 */
#include "model/rooms/room_components.h"

namespace game {

REGISTER(RoomGroupComponent);
REGISTER(RoomMemberComponent);
REGISTER(RoomPartyComponent);
REGISTER(ItemPairComponent);

}  // namespace game
