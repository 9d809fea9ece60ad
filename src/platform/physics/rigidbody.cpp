/*
 * Keeps the state of a body between steps: its velocities, its mass data, and the force and torque
 * that add up until the simulation takes them. A push or velocity other than zero wakes the body,
 * because the step leaves sleeping ones out. Mass data that is not set is derived from the
 * colliders, and the world is brought up to date before a cached centre is used.
 */
#include "platform/physics/rigidbody.h"

#include "platform/core/transform.h"
#include "platform/physics/mass_properties.h"
#include "platform/physics/physics_world.h"

namespace platform {

void Rigidbody::Activated() { PhysicsWorld::Current().Add(*this); }
void Rigidbody::Deactivated() {
  PhysicsWorld::Current().Remove(*this);
  // Motion and pending pushes end here, so the body is at rest and awake when it becomes active
  // again, unless values are written meanwhile.
  velocity = angularVelocity = force = torque = {};  // values written while the body is inactive are kept
  isSleeping = false;
  stillTime = 0;
}
void Rigidbody::Moved() {
  // The test leaves the still time of an awake body alone, so moving it does not by itself delay
  // its sleep.
  if (isSleeping) WakeUp();
}

Vector3 Rigidbody::Position() const { return GetTransform()->Position(); }
void Rigidbody::SetPosition(const Vector3& value) { GetTransform()->SetPosition(value); }
Quaternion Rigidbody::Rotation() const { return GetTransform()->Rotation(); }
void Rigidbody::SetRotation(const Quaternion& value) { GetTransform()->SetRotation(value); }

Vector3 Rigidbody::Velocity() const {
  RequireAlive();
  return velocity;
}
void Rigidbody::SetVelocity(const Vector3& value) {
  RequireAlive();
  velocity = value;
  if (value.SqrMagnitude() != 0) WakeUp();
}
Vector3 Rigidbody::AngularVelocity() const {
  RequireAlive();
  return angularVelocity;
}
void Rigidbody::SetAngularVelocity(const Vector3& value) {
  RequireAlive();
  angularVelocity = value;
  if (value.SqrMagnitude() != 0) WakeUp();
}
Vector3 Rigidbody::GetPointVelocity(const Vector3& worldPoint) const {
  // Adds the part that comes from turning: at 2 rad/s about Y, a point 3 m along X from the centre
  // gains 6 m/s along −Z.
  return Velocity() + Vector3::Cross(angularVelocity, worldPoint - WorldCenterOfMass());
}

float Rigidbody::Mass() const {
  RequireAlive();
  return mass;
}
void Rigidbody::SetMass(float value) {
  RequireAlive();
  mass = value;
}
Vector3 Rigidbody::CenterOfMass() const {
  RequireAlive();
  if (centerOfMass) return *centerOfMass;
  PhysicsWorld::Current().Update();  // resets `foundCenter` if the colliders have changed
  if (!foundCenter) foundCenter = MassPropertiesOf(*this).Center;
  return *foundCenter;
}
void Rigidbody::SetCenterOfMass(const Vector3& local) {
  RequireAlive();
  centerOfMass = local;
}
// The local centre is rotated and shifted but not scaled, so it must be given in world units of
// length.
Vector3 Rigidbody::WorldCenterOfMass() const { return Position() + Rotation() * CenterOfMass(); }
Vector3 Rigidbody::InertiaTensor() const {
  RequireAlive();
  // Without a stored tensor the result follows the current mass; a stored one stays as it is.
  return inertiaTensor ? *inertiaTensor : MassPropertiesOf(*this).InertiaOf(mass);
}
void Rigidbody::SetInertiaTensor(const Vector3& value) {
  RequireAlive();
  inertiaTensor = value;
}
Quaternion Rigidbody::InertiaTensorRotation() const {
  RequireAlive();
  return inertiaTensor ? inertiaTensorRotation : MassPropertiesOf(*this).Axes;
}
void Rigidbody::SetInertiaTensorRotation(const Quaternion& value) {
  // The axes have an effect only beside a stored tensor, so one is calculated first, and then its
  // axes are replaced.
  if (!inertiaTensor) ResetInertiaTensor();
  inertiaTensorRotation = value;
}
void Rigidbody::ResetInertiaTensor() {
  RequireAlive();
  MassProperties found = MassPropertiesOf(*this);
  inertiaTensor = found.InertiaOf(mass);
  inertiaTensorRotation = found.Axes;
}

void Rigidbody::AddForce(const Vector3& value, ForceMode mode) {
  RequireAlive();
  // Both modes are kept as a force, which the step divides by the mass: 3 m/s² on 2 kg is stored
  // as 6 N.
  force += mode == ForceMode::Acceleration ? value * mass : value;
  if (value.SqrMagnitude() != 0) WakeUp();
}
void Rigidbody::AddRelativeForce(const Vector3& value, ForceMode mode) { AddForce(Rotation() * value, mode); }
void Rigidbody::AddTorque(const Vector3& value, ForceMode mode) {
  RequireAlive();
  if (mode == ForceMode::Acceleration) {  // along its own axes, the inertia is one factor for each axis
    // Turns the value into these axes, scales it there, and turns it back. With inertia (1, 2, 4),
    // an acceleration of (3, 0, 1) becomes a torque of (3, 0, 4) along them.
    Quaternion axes = Rotation() * InertiaTensorRotation();
    torque += axes * Vector3::Scale(Quaternion::Inverse(axes) * value, InertiaTensor());
  } else {
    torque += value;
  }
  if (value.SqrMagnitude() != 0) WakeUp();
}
void Rigidbody::AddRelativeTorque(const Vector3& value, ForceMode mode) { AddTorque(Rotation() * value, mode); }
void Rigidbody::AddForceAtPosition(const Vector3& value, const Vector3& worldPoint) {
  AddForce(value);
  // A force through the centre adds nothing here; 10 N along Y, applied 2 m along X from it, adds
  // 20 N·m about Z.
  torque += Vector3::Cross(worldPoint - WorldCenterOfMass(), value);
}
Vector3 Rigidbody::AccumulatedForce() const {
  RequireAlive();
  return force;
}
Vector3 Rigidbody::AccumulatedTorque() const {
  RequireAlive();
  return torque;
}

bool Rigidbody::IsSleeping() const {
  RequireAlive();
  return isSleeping;
}
void Rigidbody::WakeUp() {
  RequireAlive();
  isSleeping = false;
  stillTime = 0;
}

}  // namespace platform
