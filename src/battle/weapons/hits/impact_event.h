#pragma once

#include "framework/event.h"

namespace game {

/// A hit pushes the body that it met. Sent to the hit entity and the weapon. Numbers out of range become zero.
struct ImpactEvent : EcsEvent {
  static constexpr float MostForce = 1e7f;  // newtons; no weapon pushes harder

  ImpactEvent() = default;
  ImpactEvent(const Vector3& point, const Vector3& force, float factor = 1);

  const Vector3& Point() const { return point; }  // in the space of the hit object
  const Vector3& Force() const { return force; }  // newtons, in the world
  float Factor() const { return factor; }         // what distance and obstacles left of it
  void SetPoint(const Vector3& value);
  void SetForce(const Vector3& value);
  void SetFactor(float value);

 private:
  Vector3 point, force;
  float factor = 0;
};

/// The same from weapons with one hit at a time. Whoever handles ImpactEvent hears of it too.
struct HitImpactEvent : ImpactEvent {
  using ImpactEvent::ImpactEvent;
};

}  // namespace game
