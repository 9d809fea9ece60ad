#pragma once

#include "framework/framework.h"
#include "platform/physics/contacts.h"

namespace game {

/// Throws nearby vehicles into the air so that they land on `Target`.
class BallisticLauncher : public Behaviour, public ContactListener {
 public:
  Ref<Transform> Target;
  float LaunchAngle = 45;      // degrees
  float TriggerRadiusSqr = 4;  // m²
  FIELDS(Behaviour, Target, LaunchAngle, TriggerRadiusSqr)

  void OnTriggerEnter(const Ref<Collider>& other) override { OnTrigger(other); }
  void OnTriggerStay(const Ref<Collider>& other) override { OnTrigger(other); }
  void OnTrigger(const Ref<Collider>& other);
  Vector3 LaunchVelocityFor(const Vector3& from, const Vector3& to) const;
};

}  // namespace game
