/*
 * Sets and clears numbered bits in int masks, also in constant expressions. Each bit passes
 * CheckBit before the shift, because shifting by 32 or more is undefined.
 */
#pragma once

#include "framework/framework.h"

namespace game {

struct BitIndexException : ArgumentRangeError {
  explicit BitIndexException(int bit);
};

/// Builds masks of 32 bits. Bits are numbered from 0.
struct BitMask {
  static constexpr void CheckBit(int bit) {
    // The cast turns negative numbers into huge ones, so one comparison rejects both -1 and 32.
    if (static_cast<unsigned>(bit) > 31) throw BitIndexException(bit);
  }
  // The unsigned 1u lets bit 31 be shifted without signed overflow. Set(1, 3) gives 9.
  static constexpr int Set(int mask, int bit) { return CheckBit(bit), static_cast<int>(mask | 1u << bit); }
  static constexpr int Clear(int mask, int bit) { return CheckBit(bit), static_cast<int>(mask & ~(1u << bit)); }
  static constexpr int SetAll(int mask, std::initializer_list<int> bits) {
    for (int bit : bits) mask = Set(mask, bit);
    return mask;
  }
  static constexpr int ClearAll(int mask, std::initializer_list<int> bits) {
    for (int bit : bits) mask = Clear(mask, bit);
    return mask;
  }
  static constexpr int FromBits(std::initializer_list<int> bits) { return SetAll(0, bits); }
};

}  // namespace game
