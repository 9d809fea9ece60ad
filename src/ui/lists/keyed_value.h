/*
 * Pairs a key with a value for sorting and hashing.
 */
#pragma once

#include "framework/framework.h"
#include "platform/core/boxed.h"

namespace game {

/// Ordered by its key alone.
struct KeyedValue {
  std::string Key;
  Boxed Value;

  // Compares key and value, so two pairs with one key can be unequal although CompareTo gives 0.
  // The hash uses both parts, too.
  bool operator==(const KeyedValue&) const = default;
  int CompareTo(const KeyedValue& other) const { return CompareOrdinal(Key, other.Key); }
};

}  // namespace game

template <>
struct std::hash<game::KeyedValue> {
  std::size_t operator()(const game::KeyedValue& pair) const {
    return std::hash<std::string>()(pair.Key) * 397 ^ pair.Value.Hash();
  }
};
