#pragma once

#include "framework/framework.h"

namespace game {

/// Consecutive whole numbers: as a text "3-7".
struct IntRange {
  int Start = 0, Count = 0;
  RECORD(Start, Count)

  static constexpr IntRange FromStartCount(int start, int count) { return {std::max(0, start), std::max(0, count)}; }
  static IntRange FromFirstLast(int first, int last);
  static IntRange Parse(std::string_view text);  // brackets do not matter; (0, 0) without a dash inside

  int Last() const { return WrapAdd(WrapAdd(Start, Count), -1); }
  bool IsEmpty() const { return Count == 0; }
  bool Contains(int a) const { return Start <= a && a <= Last(); }
  IntRange Intersect(const IntRange& other) const;
  /// What each of the two has alone, before and after the other.
  void Differences(const IntRange& other, IntRange& thisBefore, IntRange& thisAfter, IntRange& otherBefore,
                   IntRange& otherAfter) const;
  void Clear() { *this = {}; }

  bool operator==(const IntRange&) const = default;
  std::string ToText() const;
};

}  // namespace game

template <>
struct std::hash<game::IntRange> {
  std::size_t operator()(const game::IntRange& range) const;
};
