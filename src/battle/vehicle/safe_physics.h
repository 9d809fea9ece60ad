#pragma once

#include "framework/framework.h"
#include "platform/physics/physics.h"

namespace game {

struct MovementState;

/// Sets forces, velocities and poses. Values that are not finite are ignored, and logged with the call stack.
struct PhysicsUtil {
  static void AddForceAtPositionSafe(Rigidbody& body, const Vector3& force, const Vector3& position);
  static void AddForceSafe(Rigidbody& body, const Vector3& force);
  static void AddTorqueSafe(Rigidbody& body, const Vector3& torque);
  static void AddTorqueSafe(Rigidbody& body, float x, float y, float z);
  static void AddRelativeTorqueSafe(Rigidbody& body, const Vector3& torque);
  static void SetVelocitySafe(Rigidbody& body, const Vector3& velocity);  // ignored for kinematic bodies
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
  // The next three functions also log a warning if a value is not finite.
  static bool IsValidVectorLogged(const Vector3& v);
  static bool IsValidQuaternionLogged(const Quaternion& q);
  static bool IsValidMovementState(const MovementState& state);

  /// Finds a hit on an object that is not in `ignored`. This is not always the nearest hit.
  static bool RaycastIgnoring(const Vector3& origin, const Vector3& direction, RaycastHit& hit, float length, int mask,
                              const std::vector<Ref<GameObject>>* ignored);
  /// Casts a ray. With `fromFarSide`, the ray starts at its other end, and the hit nearest to the origin counts.
  static bool RaycastFromFarSide(const Vector3& origin, const Vector3& direction, RaycastHit& hit, float length,
                                 int mask, bool fromFarSide);
  static bool ContainsObject(std::span<const Ref<GameObject>> objects, const Ref<GameObject>& object);

  static Vector3 LiftOffSurface(const RaycastHit& hit);   // returns a point 1 mm above the surface
  static Vector2 HitTextureCoord(const RaycastHit& hit);  // (0, 0) if the surface has no texture coordinates

  /// Objects with a KeepLayerMarker keep their layer, but their children do not.
  static void SetLayerRecursively(const Ref<GameObject>& object, int layer);
};

/// Excludes its object from `SetLayerRecursively`.
struct KeepLayerMarker : Component {};

}  // namespace game
