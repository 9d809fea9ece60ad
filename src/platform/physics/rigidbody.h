#pragma once

#include <optional>

#include "platform/core/component.h"

namespace platform {

enum class ForceMode { Force, Acceleration };  // `Force` is in newtons, `Acceleration` in m/s²

/// Lets forces and contacts move its object, with all colliders on it and below it.
///
/// Each fixed step calculates velocity += (gravity + force / mass) · dt, then velocity ×= max(0, 1 − damping · dt).
/// Then contacts act on the body, and it moves the object.
class Rigidbody final : public Component {
 public:
  float LinearDamping = 0, AngularDamping = 0.05f;  // per second
  bool UseGravity = true;
  bool IsKinematic = false;  // follows its transform and ignores forces
  bool DetectCollisions = true;
  float MaxAngularVelocity = 10;       // radians per second
  float MaxDepenetrationVelocity = 5;  // highest speed at which contacts push it out of other bodies; 0 means never

  // With `Interpolation` 1, it is drawn between its last two steps (`DrawnPoses`). The other fields have no effect.
  int Interpolation = 0, CollisionDetectionMode = 0, Constraints = 0;
  float SleepThreshold = 0.005f;

 private:
  float mass = 1;
  std::optional<Vector3> centerOfMass, inertiaTensor;  // absent: calculated from the colliders
  Quaternion inertiaTensorRotation = Quaternion::Identity;
  FIELDS(Component, LinearDamping, AngularDamping, UseGravity, IsKinematic, DetectCollisions, MaxAngularVelocity,
         MaxDepenetrationVelocity, Interpolation, CollisionDetectionMode, Constraints, SleepThreshold, mass,
         centerOfMass, inertiaTensor, inertiaTensorRotation)

  // The pose of the transform.
  Vector3 Position() const;
  void SetPosition(const Vector3& value);
  Quaternion Rotation() const;
  void SetRotation(const Quaternion& value);

  Vector3 Velocity() const;  // of the centre of mass
  void SetVelocity(const Vector3& value);
  Vector3 AngularVelocity() const;  // radians per second
  void SetAngularVelocity(const Vector3& value);
  Vector3 GetPointVelocity(const Vector3& worldPoint) const;

  float Mass() const;
  void SetMass(float value);  // does not change the inertia tensor
  Vector3 CenterOfMass() const;
  void SetCenterOfMass(const Vector3& local);
  Vector3 WorldCenterOfMass() const;
  Vector3 InertiaTensor() const;
  void SetInertiaTensor(const Vector3& value);  // 0 prevents rotation about this axis
  Quaternion InertiaTensorRotation() const;
  void SetInertiaTensorRotation(const Quaternion& value);
  void ResetInertiaTensor();  // calculates it from the colliders and the current mass

  // Forces and torques add up until the next step.
  void AddForce(const Vector3& force, ForceMode mode = ForceMode::Force);
  void AddRelativeForce(const Vector3& force, ForceMode mode = ForceMode::Force);
  void AddTorque(const Vector3& torque, ForceMode mode = ForceMode::Force);
  void AddRelativeTorque(const Vector3& torque, ForceMode mode = ForceMode::Force);
  void AddForceAtPosition(const Vector3& force, const Vector3& worldPoint);
  Vector3 AccumulatedForce() const;
  Vector3 AccumulatedTorque() const;

  bool IsSleeping() const;
  void WakeUp();

 private:
  friend class PhysicsWorld;
  friend class Simulation;
  bool IsSingle() const override { return true; }
  void Activated() override;
  void Deactivated() override;
  void Moved() override;

  Vector3 velocity, angularVelocity, force, torque;
  mutable std::optional<Vector3> foundCenter;  // cached centre of the colliders, until they change
  bool isSleeping = false;
  float stillTime = 0;
  int worldIndex = -1;  // index among the bodies of the world
};

}  // namespace platform
