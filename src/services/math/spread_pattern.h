#pragma once

#include "framework/component.h"

namespace game {

/// Directions that scatter in the same way every time.
struct SpreadPattern : PlainComponent {
  float SpreadX = 0, SpreadY = 0;  // degrees
  float Count = 0;                 // only whole ones count
  int Seed = 0;
  FIELDS(PlainComponent, SpreadX, SpreadY, Count, Seed)

  std::vector<Vector3> GenerateDirections(const Quaternion& baseRotation, const Vector3& direction) const;
};

}  // namespace game
