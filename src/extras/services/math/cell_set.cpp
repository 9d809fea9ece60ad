/*
 * Packs the three wrapped cell numbers of a point into one key.
 */
#include "extras/services/math/cell_set.h"

namespace game {

std::int64_t CellSet::KeyOf(const Vector3& point) const {
  auto cell = [this](float x) -> std::uint64_t {
    // These two sizes are excluded because a remainder by 0 is undefined and one by -1 can
    // overflow.
    return Dim == 0 || Dim == -1 ? 0 : TruncToInt64(x * InverseCellSize) % Dim;
  };
  // Remainders run from 1 - Dim to Dim - 1, so twice the size keeps negative cells apart from
  // positive ones. With Dim 10, cell (1, 2, 3) becomes 1 + (2 + 3 * 20) * 20 = 1241.
  std::uint64_t width = 2 * static_cast<std::uint64_t>(Dim);
  return static_cast<std::int64_t>(cell(point.X) + (cell(point.Y) + cell(point.Z) * width) * width);
}

}  // namespace game
