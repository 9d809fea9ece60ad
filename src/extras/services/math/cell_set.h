#pragma once

#include <unordered_set>

#include "framework/framework.h"

namespace game {

/// Which cells of a cube were visited.
class CellSet {
 public:
  CellSet(float cellSize, float extent) : InverseCellSize(1 / cellSize), Dim(TruncToInt64(InverseCellSize * extent)) {}

  const float InverseCellSize;
  const std::int64_t Dim;  // cells along each edge; beyond them they repeat
  std::unordered_set<std::int64_t> Cells;

  std::int64_t KeyOf(const Vector3& point) const;
  bool TryMark(const Vector3& point) { return Cells.insert(KeyOf(point)).second; }  // false: it was visited before
};

}  // namespace game
