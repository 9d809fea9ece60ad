/*
 * Simulates the suspension with rays that act as springs between the hull and the ground. In each
 * step a ray finds its distance to the ground, pushes the hull at its origin, and then measures
 * the velocities at the hit point. A track runs its rays one after another and averages the
 * velocities of those with contact. Casts are reused for a while to save work, so each ray keeps a
 * cached hit beside the hit of the current step.
 */
#include "battle/vehicle/driving/track.h"

#include "battle/vehicle/driving/chassis.h"
#include "battle/vehicle/safe_physics.h"
#include "services/math/game_layers.h"

namespace game {

SuspensionRay::SuspensionRay(const Ref<Rigidbody>& body, const Vector3& localOrigin, const Vector3& localDirection,
                             std::shared_ptr<ChassisConfigComponent> config, std::shared_ptr<ChassisComponent> chassis,
                             float damping)
    : LocalOrigin(localOrigin),
      LocalDirection(localDirection),
      Config(std::move(config)),
      Chassis(std::move(chassis)),
      Damping(damping),
      Body(body) {
  // The body must not be null here. The pose comes first, because the end of the ray is computed
  // from the world origin.
  UpdateWorldPose();
  EndInTheAir();
}

void SuspensionRay::UpdateWorldPose() {
  Ref<Transform> transform = Body->GetTransform();
  WorldOrigin = transform->TransformPoint(LocalOrigin);
  WorldDirection = transform->TransformDirection(LocalDirection);
}

void SuspensionRay::CastAndApplyForce(float seconds, float interval) {
  CastThrottled(interval);
  if (HasContact) PushHull(seconds);
  MeasureVelocities();
}

void SuspensionRay::CastThrottled(float interval) {
  UpdateWorldPose();
  HadContact = HasContact;
  // Has to be read before `Hit` is replaced below. After a step in the air the distance is the
  // full ray length, so this gives 0.
  PreviousCompression = Config->MaxRayLength - Hit.Distance;
  float now = Time::TimeSinceLevelLoad();
  if (now > NextCastTime || HasMovedFromGround()) {
    Cast();
    NextCastTime = now + interval;
  }
  // While a cached hit is reused, the distance stays the same. The damper then adds nothing and
  // only the spring pushes.
  Hit = CachedHit;
  HasContact = CachedHitResult;
  if (!HasContact) EndInTheAir();
}

void SuspensionRay::MeasureVelocities() {
  Ref<Rigidbody> ground = HasContact ? Hit.Rigidbody() : nullptr;
  GroundPointVelocity = ground ? ground->GetPointVelocity(Hit.Point) : Vector3::Zero;
  BodyPointVelocity = HasContact ? Body->GetPointVelocity(Hit.Point) : Vector3::Zero;
}

// Whether the ray needs a new cast. With an old hit, a landing hull would fall too far and then get a sudden push.
bool SuspensionRay::HasMovedFromGround() const {
  constexpr float most = 0.02f;
  return std::fabs(Vector3::Dot(WorldOrigin - castOrigin, WorldDirection)) > most;
}

/// Whether the vehicle can stand on the body `below`. A body that touches its side does not count as ground, because it
/// would throw the vehicle up. The height does not matter for an overturned body, because its origin is at the top.
bool SuspensionRay::Carries(const Rigidbody& below) const {
  constexpr float lowestStack = 0.7f;  // metres between the origins of two upright vehicles
  const bool isOverturned = (below.Rotation() * Vector3::Up).Y < 0;
  return isOverturned || Body->Position().Y - below.Position().Y >= lowestStack;
}

void SuspensionRay::Cast() {
  castOrigin = WorldOrigin;
  CachedHitResult =
      Physics::Raycast(WorldOrigin, WorldDirection.Normalized(), CachedHit, Config->MaxRayLength, LayerMask);
  if (!CachedHitResult) return;
  const Ref<Rigidbody> below = CachedHit.Rigidbody();
  if (!below || Carries(*below)) return;
  // Looks again for the ground alone, past the rejected body, so that a vehicle keeps its support
  // while it touches another one. This cast replaces both the hit and the result.
  CachedHitResult =
      Physics::Raycast(WorldOrigin, WorldDirection.Normalized(), CachedHit, Config->MaxRayLength, LayerMasks::Ground);
}

void SuspensionRay::Settle() {
  UpdateWorldPose();
  Cast();
  ResetCastTimer();
  // The next step takes its previous compression from this hit, so it compares two distances at
  // the new place.
  Hit = CachedHit;
  HasContact = CachedHitResult;
  if (!HasContact) EndInTheAir();
}

// Works like a spring with a damper, but never pulls.
void SuspensionRay::PushHull(float seconds) {
  Compression = Config->MaxRayLength - Hit.Distance;
  // With a compression of 0.1 m after 0.08 m, damping 1000, a step of 0.02 s and a coefficient of
  // 20000, the force is 1000 + 2000 = 3000 N. After 0.15 m the damper would give -2500 N, and the
  // sum of -500 is cut to 0. `seconds` must not be 0.
  float force = (Compression - PreviousCompression) * Damping / seconds + Compression * Chassis->SpringCoefficient;
  PhysicsUtil::AddForceAtPositionSafe(*Body, -std::max(force, 0.0f) * WorldDirection, WorldOrigin);
}

void SuspensionRay::EndInTheAir() {
  Hit.Distance = Config->MaxRayLength;
  Hit.Point = WorldOrigin + WorldDirection * Config->MaxRayLength;
}

void Track::Setup(const Ref<Rigidbody>& body, int count, const Vector3& origin, float length,
                  std::shared_ptr<ChassisConfigComponent> config, std::shared_ptr<ChassisComponent> chassis, int side,
                  float damping) {
  GroundVelocity = BodyVelocity = Vector3::Zero;
  Side = side;
  Rays.clear();
  // `count` has to be at least 2. With length 4 and 5 rays the step is 1, and the rays lie at +2,
  // +1, 0, -1 and -2 from the origin.
  float step = length / static_cast<float>(count - 1);
  for (int i = 0; i < count; ++i) {
    Vector3 place(origin.X, origin.Y, origin.Z + length / 2 - static_cast<float>(i) * step);
    // A new ray has a `LayerMask` of 0, so `SetRayMask` has to be called after each setup.
    Rays.emplace_back(body, place, Vector3::Down, config, chassis, damping);
  }
}

void Track::SetRayMask(int mask) {
  for (SuspensionRay& ray : Rays) ray.LayerMask = mask;
}

void Track::SetRayBodies(const Ref<Rigidbody>& body) {
  for (SuspensionRay& ray : Rays) ray.Body = body;
}

bool Track::CastSuspensionRays(float seconds, float interval) {
  ContactCount = 0;
  GroundVelocity = BodyVelocity = Vector3::Zero;
  for (SuspensionRay& ray : Rays) {
    ray.CastAndApplyForce(seconds, interval);
    if (!ray.HasContact) continue;
    ++ContactCount;
    GroundVelocity += ray.GroundPointVelocity;
    BodyVelocity += ray.BodyPointVelocity;
  }
  bool doAllTouch = ContactCount == static_cast<int>(Rays.size());
  // As long as one ray hangs in the air, all rays of the track cast again in the next step,
  // whatever the interval.
  if (!doAllTouch && interval > 0) {
    for (SuspensionRay& ray : Rays) ray.ResetCastTimer();
  }
  // With one contact the sum is already the average, and without contact a division by 0 is
  // avoided.
  if (ContactCount > 1) {
    GroundVelocity /= static_cast<float>(ContactCount);
    BodyVelocity /= static_cast<float>(ContactCount);
  }
  return doAllTouch;
}

float Track::ApproachSpeed(float target, float step) {
  // Never passes the target: from 1 towards 2 with a step of 0.3, the speed goes 1.3, 1.6, 1.9, 2.
  // `step` must not be negative.
  Speed = Speed < target ? std::min(Speed + step, target) : std::max(Speed - step, target);
  return Speed;
}

}  // namespace game
