/*
 * Setters and constructor share one path: a point or force that fails its check becomes the zero
 * vector, and a factor that is not finite becomes 0, so infinity is stored as 0.
 */
#include "battle/weapons/impact_event.h"

#include "battle/vehicle/physics_util.h"

namespace game {

ImpactEvent::ImpactEvent(const Vector3& point, const Vector3& force, float factor) {
  SetPoint(point);
  SetForce(force);
  SetFactor(factor);
}

void ImpactEvent::SetPoint(const Vector3& value) { point = IsValidVector(value) ? value : Vector3::Zero; }
void ImpactEvent::SetForce(const Vector3& value) { force = IsValidVector(value) ? value : Vector3::Zero; }
void ImpactEvent::SetFactor(float value) { factor = PhysicsUtil::IsFinite(value) ? value : 0; }
bool ImpactEvent::IsValidVector(const Vector3& v) { return PhysicsUtil::IsValidVectorLogged(v); }

}  // namespace game
