#pragma once

#include <unordered_set>

#include "framework/framework.h"

namespace game {

/// A set of visited cells in a cube.
class CellSet {
 public:
  CellSet(float cellSize, float extent) : InverseCellSize(1 / cellSize), Dim(TruncToInt64(InverseCellSize * extent)) {}

  const float InverseCellSize;
  const std::int64_t Dim;  // number of cells along each edge; positions beyond them wrap around
  std::unordered_set<std::int64_t> Cells;

  std::int64_t KeyOf(const Vector3& point) const;
  // Marks the cell at `point` as visited. Returns false if the cell was visited before.
  bool TryMark(const Vector3& point) { return Cells.insert(KeyOf(point)).second; }
};

}  // namespace game
