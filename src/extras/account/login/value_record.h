#pragma once

#include <cstdint>
#include <string>

namespace game {

/// A value that increases from a start to a limit.
struct ValueRecord {
  std::int32_t Index = 0, Count = 0;
  float Start = 0, Value = 0, Limit = 0, Speed = 0;

  bool IsFilled() const { return Limit > 0 && Value == Limit; }
  bool IsAtStart() const { return Value == Start; }
  bool IsZero() const { return Value == 0; }
  bool IsEmptyWithCapacity() const { return Count > 0 && Value == 0; }
  std::string ToString() const;
};

}  // namespace game
