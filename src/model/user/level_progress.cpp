/*
 * Converts a total of points into a level, the points gained within it and a fraction.
 */
#include "model/user/level_progress.h"

namespace game {

LevelProgress::LevelProgress(std::int64_t total, std::span<const std::int32_t> thresholds) : Total(total) {
  int count = static_cast<int>(thresholds.size());
  // Counts the thresholds that are at or below the total. With {100, 300} and 150 points, passed
  // is 1, start 100, Span 200 and InLevel 50.
  int passed = static_cast<int>(std::upper_bound(thresholds.begin(), thresholds.end(), total) - thresholds.begin());
  IsMax = passed >= count;
  // At the maximum the last span stays in use, so InLevel can exceed Span: 500 points give 400 of
  // 200, which Fraction clamps to 1.
  int next = IsMax ? count - 1 : passed;
  std::int32_t start = next > 0 ? thresholds[next - 1] : 0;
  Span = At(thresholds, next) - start;
  Level = IsMax ? count : passed;
  InLevel = static_cast<std::int32_t>(std::min<std::int64_t>(total - start, std::numeric_limits<std::int32_t>::max()));
}

LevelProgress LevelProgress::FromLevel(std::int32_t level) {
  LevelProgress progress;
  progress.Level = level;
  return progress;
}

float LevelProgress::Fraction() const {
  return Span == 0 ? static_cast<float>(IsMax) : Mathf::Clamp01(static_cast<float>(InLevel) / static_cast<float>(Span));
}

}  // namespace game
