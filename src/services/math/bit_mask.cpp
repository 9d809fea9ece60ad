/*
 * Builds the message naming the bit that BitMask::CheckBit rejected.
 */
#include "services/math/bit_mask.h"

namespace game {

BitIndexException::BitIndexException(int bit) : ArgumentRangeError(FormatText("a mask has no bit {0}", bit)) {}

}  // namespace game
