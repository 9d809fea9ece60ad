/*
 * Sets an angle and derives its negated cosine; 90 degrees gives about 0.
 */
#include "extras/ui/layout/view_tuning.h"

namespace game {

void AngleValue::SetAngle(float degrees) {
  Angle = degrees;
  Value = -std::cos(degrees * Mathf::Deg2Rad);
}

}  // namespace game
