/*
 * Draws scattered directions from the shared random generator under a fixed seed, so equal
 * settings give equal directions, and sets the earlier seed again afterwards.
 */
#include "services/math/spread_pattern.h"

namespace game {

std::vector<Vector3> SpreadPattern::GenerateDirections(const Quaternion& baseRotation, const Vector3& direction) const {
  const int count = TruncToInt32(std::floor(Count));
  if (count < 0) throw OverflowError(FormatText("{0} directions", Count));
  std::vector<Vector3> directions;
  directions.reserve(count);

  // Reads the old seed before the next line replaces it, and sets it again on leaving, even by an
  // exception.
  ScopeExit restore([seed = Random::Seed()] { Random::SetSeed(seed); });
  Random::SetSeed(Seed);
  for (int i = 0; i < count; ++i) {
    const Vector2 point = Random::InsideUnitCircle();
    // The scatter turns the direction first, then the base rotation does.
    directions.push_back(baseRotation * Quaternion::Euler(point.X * SpreadX, point.Y * SpreadY, 0) * direction);
  }
  return directions;
}

}  // namespace game
