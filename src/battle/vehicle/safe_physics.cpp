/*
 * Keeps numbers that are not finite away from the physics engine, and adds ray casts and small
 * helpers around it. The Set and Add functions pass their value through one of the two Allows
 * functions; if that logs a warning and returns false, the engine is not called and the body or
 * transform stays as it was. IsValidMovementState and the two Logged checks give the same test to
 * callers, who decide what to do with the result. Both ray casts can fill one shared buffer, so
 * its contents hold only until the next cast.
 */
#include "battle/vehicle/safe_physics.h"

#include "framework/needs/log.h"
#include "net/movement/movement_packet.h"
#include "platform/graphics/mesh.h"

namespace game {

REGISTER(KeepLayerMarker);

namespace {

constexpr std::size_t BufferSize = 1000;

// The vector needs its full size before a cast, because RaycastNonAlloc writes into existing
// entries and returns how many it used. Entries past that count can be left over from an earlier
// cast, so callers must stop at the count. The size is tested on each call, so a buffer that is
// empty again gets its entries back.
std::vector<RaycastHit>& HitBuffer() {
  static PerRun<std::vector<RaycastHit>> buffer;
  if (buffer->empty()) buffer->resize(BufferSize);
  return *buffer;
}

ILog& Logger() {
  static ILog& log = Log::LoggerOf<PhysicsUtil>();
  return log;
}

void WarnOfValue(std::string_view what, const auto& value) {
  Logger().Format(LogLevel::Warn, "Found {0} that is not finite: {1}\n{2}", what, value, Debug::StackTrace());
}

bool IsSound(const Vector3& v) { return PhysicsUtil::IsFiniteVector(v); }
bool IsSound(const Quaternion& q) { return PhysicsUtil::IsFiniteQuaternion(q); }

// Prints no object and no value, so the call stack is what leads to the caller. The overload below
// also names the transform and prints the value.
bool Allows(std::string_view what, const Vector3& value) {
  if (IsSound(value)) return true;
  Logger().Format(LogLevel::Warn, "Ignored {0} that is not finite\n{1}", what, Debug::StackTrace());
  return false;
}

bool Allows(std::string_view what, Transform& transform, const auto& value) {
  if (IsSound(value)) return true;
  Logger().Format(LogLevel::Warn, "Did not set {0} of {1}, not finite: {2}\n{3}", what, transform.ToText(),
                  value.ToText(), Debug::StackTrace());
  return false;
}

}  // namespace

void PhysicsUtil::AddForceAtPositionSafe(Rigidbody& body, const Vector3& force, const Vector3& position) {
  // The position is not tested if the force is already bad, so one call logs at most one warning.
  if (Allows("a force", force) && Allows("the position of a force", position)) body.AddForceAtPosition(force, position);
}
void PhysicsUtil::AddForceSafe(Rigidbody& body, const Vector3& force) {
  if (Allows("a force", force)) body.AddForce(force);
}
void PhysicsUtil::AddTorqueSafe(Rigidbody& body, const Vector3& torque) {
  if (Allows("a torque", torque)) body.AddTorque(torque);
}
void PhysicsUtil::AddTorqueSafe(Rigidbody& body, float x, float y, float z) { AddTorqueSafe(body, {x, y, z}); }
void PhysicsUtil::AddRelativeTorqueSafe(Rigidbody& body, const Vector3& torque) {
  if (Allows("a relative torque", torque)) body.AddRelativeTorque(torque);
}
void PhysicsUtil::SetVelocitySafe(Rigidbody& body, const Vector3& velocity) {
  // The value is tested before the kinematic check, so a bad velocity is logged even for a body
  // that would ignore it.
  if (Allows("a velocity", velocity) && !body.IsKinematic) body.SetVelocity(velocity);
}
void PhysicsUtil::SetAngularVelocitySafe(Rigidbody& body, const Vector3& angularVelocity) {
  if (Allows("an angular velocity", angularVelocity) && !body.IsKinematic) body.SetAngularVelocity(angularVelocity);
}

void PhysicsUtil::SetPositionSafe(Transform& transform, const Vector3& position) {
  if (Allows("the position", transform, position)) transform.SetPosition(position);
}
void PhysicsUtil::SetRotationSafe(Transform& transform, const Quaternion& rotation) {
  if (Allows("the rotation", transform, rotation)) transform.SetRotation(rotation);
}
void PhysicsUtil::SetLocalPositionSafe(Transform& transform, const Vector3& position) {
  if (Allows("the local position", transform, position)) transform.SetLocalPosition(position);
}
void PhysicsUtil::SetLocalRotationSafe(Transform& transform, const Quaternion& rotation) {
  if (Allows("the local rotation", transform, rotation)) transform.SetLocalRotation(rotation);
}
void PhysicsUtil::SetLocalEulerAnglesSafe(Transform& transform, const Vector3& angles) {
  if (Allows("the local angles", transform, angles)) transform.SetLocalEulerAngles(angles);
}

// Copies the pose as it is, without a test for finite numbers. Call it after the transform was set
// directly, so that the body takes over the same pose.
void PhysicsUtil::SyncBodyPoseFromTransform(Rigidbody& body) {
  Ref<Transform> transform = body.GetTransform();
  body.SetPosition(transform->Position());
  body.SetRotation(transform->Rotation());
}

bool PhysicsUtil::IsValidVectorLogged(const Vector3& v) {
  if (IsFiniteVector(v)) return true;
  WarnOfValue("a vector", v.ToText());
  return false;
}
bool PhysicsUtil::IsValidQuaternionLogged(const Quaternion& q) {
  if (IsFiniteQuaternion(q)) return true;
  WarnOfValue("a rotation", q.ToText());
  return false;
}
// The chain stops at the first bad part. If both position and velocity are bad, the warning names
// the position, but it prints the whole state.
bool PhysicsUtil::IsValidMovementState(const MovementState& state) {
  std::string_view bad = !IsFiniteQuaternion(state.Orientation)   ? "the orientation of a movement state"
                         : !IsFiniteVector(state.Position)        ? "the position of a movement state"
                         : !IsFiniteVector(state.Velocity)        ? "the velocity of a movement state"
                         : !IsFiniteVector(state.AngularVelocity) ? "the angular velocity of a movement state"
                                                                  : "";
  if (bad.empty()) return true;
  WarnOfValue(bad, state.ToText());
  return false;
}

bool PhysicsUtil::RaycastIgnoring(const Vector3& origin, const Vector3& direction, RaycastHit& hit, float length,
                                  int mask, const std::vector<Ref<GameObject>>* ignored) {
  // Without a list there is nothing to skip, so one plain cast is enough and the shared buffer
  // stays untouched.
  if (!ignored) return Physics::Raycast(origin, direction, hit, length, mask);
  auto& buffer = HitBuffer();
  int count = Physics::RaycastNonAlloc(origin, direction, buffer, length, mask);
  for (int i = 0; i < count; ++i) {
    // Takes the first acceptable entry in the order of the buffer, without comparing distances.
    // Entries without a collider are skipped, since they have no object to look up in the list.
    if (!buffer[i].Collider || ContainsObject(*ignored, buffer[i].Collider->GetGameObject())) continue;
    hit = buffer[i];
    return true;
  }
  // Clears the result, so that a caller who reuses the variable does not keep a hit from an
  // earlier cast.
  hit = {};
  return false;
}

bool PhysicsUtil::RaycastFromFarSide(const Vector3& origin, const Vector3& direction, RaycastHit& hit, float length,
                                     int mask, bool fromFarSide) {
  // The direction must have length 1, because it is multiplied by the length below to find the far
  // end.
  Vector3 way = direction.Normalized();
  if (!fromFarSide) return Physics::Raycast(origin, way, hit, length, mask);
  auto& buffer = HitBuffer();
  int count = Physics::RaycastNonAlloc(origin + way * length, -way, buffer, length, mask);
  hit = {};
  if (count == 0) return false;
  // Distances count from the far end here, so the largest one is nearest to the origin. With a
  // length of 10 and hits at distances 3 and 8, these lie 7 and 2 from the origin, and the hit at
  // 8 is returned. Its Distance stays 8, measured from the far end.
  auto nearer = [](const RaycastHit& a, const RaycastHit& b) { return a.Distance < b.Distance; };
  hit = *std::max_element(buffer.begin(), buffer.begin() + count, nearer);
  return true;
}

bool PhysicsUtil::ContainsObject(std::span<const Ref<GameObject>> objects, const Ref<GameObject>& object) {
  return std::find(objects.begin(), objects.end(), object) != objects.end();
}

Vector3 PhysicsUtil::LiftOffSurface(const RaycastHit& hit) { return hit.Point + hit.Normal.Normalized() * 0.001f; }

Vector2 PhysicsUtil::HitTextureCoord(const RaycastHit& hit) {
  // The cast gives null for a null pointer and for other kinds of collider, so both end with (0,
  // 0).
  auto* collider = dynamic_cast<MeshCollider*>(hit.Collider.Pointer());
  if (!collider) return {};
  const Ref<Mesh>& mesh = collider->SharedMesh;
  return mesh && !mesh->Data().Uv.empty() ? hit.TextureCoord : Vector2();
}

void PhysicsUtil::SetLayerRecursively(const Ref<GameObject>& object, int layer) {
  if (!object->GetComponent<KeepLayerMarker>()) object->Layer = layer;
  // Goes on below an object that kept its layer, because the marker is tested again for each
  // object.
  for (const Ref<Transform>& child : object->GetTransform()->Children()) {
    SetLayerRecursively(child->GetGameObject(), layer);
  }
}

}  // namespace game
