#pragma once

#include "framework/entity.h"
#include "platform/physics/rigidbody.h"

namespace game {

/// Restores the last valid values of a body when one of them is not finite.
class BodyStateHistory : public Behaviour {
 public:
  Ref<Rigidbody> Body;
  Ref<Transform> BodyTransform;
  EntityId OwnerId = 0;
  FIELDS(Behaviour, Body, BodyTransform, OwnerId)

  Vector3 LastPosition, LastVelocity, LastAngularVelocity, LastTransformPosition;
  Quaternion LastRotation = Quaternion::Identity, LastTransformRotation = Quaternion::Identity;
  int LogCount = 0;

  void Init(const Ref<Rigidbody>& body, const Ref<Transform>& transform, EntityId owner);
  void Capture();
  bool Repair();  // returns whether a value was restored
  bool Check();   // repairs, logs the first 100 repairs, then captures
  static bool CheckObject(const Ref<GameObject>& object);
  static std::string TransformPath(const Ref<Transform>& transform);
};

}  // namespace game
