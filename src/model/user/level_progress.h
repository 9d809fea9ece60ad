#pragma once

#include "framework/framework.h"

namespace game {

/// The level that belongs to a total of points.
struct LevelProgress {
  std::int32_t InLevel = 0;  // points gained since the start of the level
  std::int32_t Level = 0;
  std::int32_t Span = 0;  // points of the whole level
  std::int64_t Total = 0;
  bool IsMax = false;  // true if the last threshold is reached

  LevelProgress() = default;
  /// Entry k of the table is the total at which level k + 1 starts. Throws IndexError for an empty table.
  LevelProgress(std::int64_t total, std::span<const std::int32_t> thresholds);
  static LevelProgress FromLevel(std::int32_t level);

  float Fraction() const;  // 0 to 1
  void ClampToSpan() { InLevel = std::min(InLevel, Span); }

  /// Compares only the level and the points within it, because the player sees nothing else.
  bool operator==(const LevelProgress& other) const { return InLevel == other.InLevel && Level == other.Level; }
  bool Equals(const LevelProgress& other) const { return Total == other.Total; }
};

struct LevelThresholds {
  static std::int32_t ThresholdAt(const std::vector<std::int32_t>& table, int index) { return At(table, index); }
  /// Returns the thresholds without a leading 0, because users already start at level 1.
  static std::span<const std::int32_t> ToReach(const std::vector<std::int32_t>& table) {
    return std::span(table).subspan(table.size() > 1 && table[0] == 0 ? 1 : 0);
  }
  /// Returns the lowest number of points that belongs to a level.
  static std::int32_t StartOf(const std::vector<std::int32_t>& table, int index) {
    return index == 0 ? 0 : WrapAdd(At(table, index - 1), 1);
  }
};

}  // namespace game

template <>
struct std::hash<game::LevelProgress> {
  std::size_t operator()(const game::LevelProgress& progress) const {
    return std::hash<std::int64_t>()(progress.Total);
  }
};
