#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On a weapon that fires pellets: their directions. The same seed always gives the same directions.
struct SpreadPattern : PlainComponent, SharedMarker {
  float SpreadX = 0, SpreadY = 0;  // degrees
  float Count = 0;                 // number of pellets; fractions are ignored
  int Seed = 0;
  FIELDS(PlainComponent, SpreadX, SpreadY, Count, Seed)

  std::vector<Vector3> GenerateDirections(const Quaternion& baseRotation, const Vector3& direction);
};

}  // namespace game
