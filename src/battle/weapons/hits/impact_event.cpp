/*
 * Sends each value through the setters, from the constructor too, so that a number out of range is
 * mended before a handler reads it.
 */
#include "battle/weapons/hits/impact_event.h"

#include "services/math/mend_number.h"

namespace game {

ImpactEvent::ImpactEvent(const Vector3& point, const Vector3& force, float factor) {
  SetPoint(point);
  SetForce(force);
  SetFactor(factor);
}

void ImpactEvent::SetPoint(const Vector3& value) {
  constexpr float largestBody = 50;  // metres
  point = value;
  MendVector("the place of an impact", point, largestBody);
}
void ImpactEvent::SetForce(const Vector3& value) {
  force = value;
  MendVector("the force of an impact", force, MostForce);
}
void ImpactEvent::SetFactor(float value) {
  factor = value;
  // A factor of 150 lies above the limit and becomes 0, not 100.
  MendNumber("the factor of an impact", factor, 0, 100, 0);
}

}  // namespace game
