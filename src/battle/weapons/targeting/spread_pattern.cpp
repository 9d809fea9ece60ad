/*
 * Turns a seed into a repeatable set of pellet directions, scattered around the aim inside an
 * ellipse of angles.
 */
#include "battle/weapons/targeting/spread_pattern.h"

#include "services/math/mend_number.h"

namespace game {

REGISTER(SpreadPattern);

std::vector<Vector3> SpreadPattern::GenerateDirections(const Quaternion& baseRotation, const Vector3& direction) {
  MendNumber("a spread pattern's Count", Count, 0, 64, 1);
  MendNumber("a spread pattern's SpreadX", SpreadX, 0, 180, 0);
  MendNumber("a spread pattern's SpreadY", SpreadY, 0, 180, 0);
  const int count = TruncToInt32(Count);
  std::vector<Vector3> directions;
  directions.reserve(count);

  // The old seed is captured before SetSeed replaces it and is put back on every exit, so other
  // users of Random are not disturbed.
  ScopeExit restore([seed = Random::Seed()] { Random::SetSeed(seed); });
  Random::SetSeed(Seed);
  for (int i = 0; i < count; ++i) {
    const Vector2 point = Random::InsideUnitCircle();
    // The scatter turns the direction first, then baseRotation turns the result. A point.X of 0.5
    // with a SpreadX of 4 gives 2 degrees.
    directions.push_back(baseRotation * Quaternion::Euler(point.X * SpreadX, point.Y * SpreadY, 0) * direction);
  }
  return directions;
}

}  // namespace game
