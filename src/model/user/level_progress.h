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

}  // namespace game

template <>
struct std::hash<game::LevelProgress> {
  std::size_t operator()(const game::LevelProgress& progress) const {
    return std::hash<std::int64_t>()(progress.Total);
  }
};
