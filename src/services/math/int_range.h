#pragma once

#include "framework/framework.h"

namespace game {

/// Describes consecutive whole numbers. As a text: "3-7".
struct IntRange {
  int Start = 0, Count = 0;
  RECORD(Start, Count)

  static constexpr IntRange FromStartCount(int start, int count) { return {std::max(0, start), std::max(0, count)}; }
  static IntRange FromFirstLast(int first, int last);
  static IntRange Parse(std::string_view text);  // ignores brackets; (0, 0) for a text without a dash

  int Last() const { return WrapAdd(WrapAdd(Start, Count), -1); }
  bool IsEmpty() const { return Count == 0; }
  bool Contains(int a) const { return Start <= a && a <= Last(); }
  IntRange Intersect(const IntRange& other) const;
  /// Returns the numbers that only one of the ranges has, before and after the common numbers.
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
