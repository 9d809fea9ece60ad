#pragma once

#include "framework/event.h"

namespace game {

/// To the hit entity and the weapon: pushes the hit body. Numbers out of range become zero.
struct ImpactEvent : EcsEvent {
  static constexpr float MostForce = 1e7f;  // newtons; no weapon pushes harder

  ImpactEvent() = default;
  ImpactEvent(const Vector3& point, const Vector3& force, float factor = 1);

  const Vector3& Point() const { return point; }  // in the local space of the hit object
  const Vector3& Force() const { return force; }  // newtons, in world space
  float Factor() const { return factor; }         // share of the full force; lower for distant targets
  void SetPoint(const Vector3& value);
  void SetForce(const Vector3& value);
  void SetFactor(float value);

 private:
  Vector3 point, force;
  float factor = 0;
};

/// An ImpactEvent of a weapon that hits one target at a time. Handlers of ImpactEvent receive this event, too.
struct HitImpactEvent : ImpactEvent {
  using ImpactEvent::ImpactEvent;
};

}  // namespace game
