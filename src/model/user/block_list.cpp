/*
 * Registers the block list and the marker for players without chat.
 */
#include "model/user/block_list.h"

namespace game {

REGISTER(BlockListComponent);
REGISTER(SilencedMarker);

}  // namespace game
