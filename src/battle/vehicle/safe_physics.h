#pragma once

#include "framework/framework.h"
#include "platform/physics/physics.h"

namespace game {

struct MovementState;

/// The one way to write forces, velocities and poses. What is not finite is refused and logged with the call stack.
struct PhysicsUtil {
  static void AddForceAtPositionSafe(Rigidbody& body, const Vector3& force, const Vector3& position);
  static void AddForceSafe(Rigidbody& body, const Vector3& force);
  static void AddTorqueSafe(Rigidbody& body, const Vector3& torque);
  static void AddTorqueSafe(Rigidbody& body, float x, float y, float z);
  static void AddRelativeTorqueSafe(Rigidbody& body, const Vector3& torque);
  static void SetVelocitySafe(Rigidbody& body, const Vector3& velocity);  // kinematic bodies keep theirs
  static void SetAngularVelocitySafe(Rigidbody& body, const Vector3& angularVelocity);
  static void SetPositionSafe(Transform& transform, const Vector3& position);
  static void SetRotationSafe(Transform& transform, const Quaternion& rotation);
  static void SetLocalPositionSafe(Transform& transform, const Vector3& position);
  static void SetLocalRotationSafe(Transform& transform, const Quaternion& rotation);
  static void SetLocalEulerAnglesSafe(Transform& transform, const Vector3& angles);
  static void SyncBodyPoseFromTransform(Rigidbody& body);

  static constexpr bool IsFinite(float x) { return (std::bit_cast<std::uint32_t>(x) & 0x7FFFFFFFu) < 0x7F800000u; }
  static constexpr bool IsFiniteVector(const Vector3& v) { return IsFinite(v.X) && IsFinite(v.Y) && IsFinite(v.Z); }
  static constexpr bool IsFiniteQuaternion(const Quaternion& q) {
    return IsFinite(q.W) && IsFinite(q.X) && IsFinite(q.Y) && IsFinite(q.Z);
  }
  // The same, with a warning.
  static bool IsValidVectorLogged(const Vector3& v);
  static bool IsValidQuaternionLogged(const Quaternion& q);
  static bool IsValidMovementState(const MovementState& state);

  /// A hit of something else than these objects; not always the nearest one.
  static bool RaycastIgnoring(const Vector3& origin, const Vector3& direction, RaycastHit& hit, float length, int mask,
                              const std::vector<Ref<GameObject>>* ignored);
  /// From the far side it finds the surface nearest to the origin that faces away from it.
  static bool RaycastFromFarSide(const Vector3& origin, const Vector3& direction, RaycastHit& hit, float length,
                                 int mask, bool fromFarSide);
  static bool ContainsObject(std::span<const Ref<GameObject>> objects, const Ref<GameObject>& object);

  static Vector3 LiftOffSurface(const RaycastHit& hit);   // 1 mm
  static Vector2 HitTextureCoord(const RaycastHit& hit);  // (0, 0) where the surface has none

  /// Objects with a KeepLayerMarker keep their layer, their children do not.
  static void SetLayerRecursively(const Ref<GameObject>& object, int layer);
};

/// Its object stays on its layer when the whole tree moves to another.
struct KeepLayerMarker : Component {};

}  // namespace game
