/*
 * Turns the shape of the ground into wheel heights for one side of a vehicle. An update casts a
 * ray at each wheel and writes its TargetHeight in the root's local space. The steps for pairs
 * then correct those targets, and MoveBones brings the visible heights towards them at a limited
 * speed. The steps share TargetHeight, so the rays must come first and the bones last. SetDistance
 * is independent of this and only turns wheels.
 */
#include "fx/tracks/track_wheels.h"

#include "services/math/game_layers.h"

namespace game {

namespace {

Vector3 AtHeight(const Vector3& place, float height) { return {place.X, height, place.Z}; }
Vector3 Raised(const Vector3& place, float way) { return AtHeight(place, place.Y + way); }

bool CastTo(const Vector3& from, const Vector3& to, RaycastHit& hit) {
  return Physics::Raycast(from, to - from, hit, Vector3::Distance(from, to), LayerMasks::GroundAndSurfaces);
}

/// `place` is in the local space of `space`, whatever the bone's parent is.
void PlaceBone(Transform& bone, const Ref<Transform>& space, const Vector3& place) {
  // A place under another parent goes through world space, because the local position of a bone
  // counts from its parent.
  const Ref<Transform> parent = bone.Parent();
  bone.SetLocalPosition(space == parent ? place : parent->InverseTransformPoint(space->TransformPoint(place)));
}

/// Raises both wheels over an obstacle between them, the nearer one more, so that the line between them passes over it.
void LiftPairOverBump(const Transform& root, const TrackWheelPair& pair, float rayLift) {
  TrackWheel &first = *pair.First, &second = *pair.Second;
  // The small lift keeps the ray between two wheels from running along the level ground that both
  // stand on.
  auto above = [&](const TrackWheel& wheel) {
    return root.TransformPoint(AtHeight(wheel.Position, wheel.TargetHeight + 0.02f));
  };
  const Vector3 a = above(first), b = above(second);
  RaycastHit forward, back;
  if (!CastTo(a, b, forward)) return;
  // The two rays meet opposite sides of the obstacle, so the mean of their hits is near its
  // middle.
  const Vector3 obstacle = CastTo(b, a, back) ? (forward.Point + back.Point) * 0.5f : forward.Point;

  // `share` is 0 at the first wheel and 1 at the second; `rest` is the weight of the first.
  const float share = Vector3::Distance(a, obstacle) / Vector3::Distance(a, b), rest = 1 - share;
  const Vector3 between = Vector3::Lerp(first.Position, second.Position, share);
  const float height = rest * first.Position.Y + share * second.Position.Y + rayLift;
  RaycastHit top;
  if (!CastTo(root.TransformPoint(AtHeight(between, height)), obstacle, top)) return;

  const float line = rest * first.TargetHeight + share * second.TargetHeight;
  // Raising the wheels by rest * m and share * m lifts the line at the obstacle by (rest² +
  // share²) * m, hence the division. With share 0.25 and 0.05 to gain, m is 0.08: the wheels rise
  // by 0.06 and 0.02, and the line by 0.045 + 0.005 = 0.05.
  const float missing = (root.InverseTransformPoint(top.Point).Y - line) / (rest * rest + share * share);
  first.TargetHeight += rest * missing;
  second.TargetHeight += share * missing;
}

}  // namespace

void SpinningWheel::Rotate(float angle) {
  // Adds just the change since the last call, so the rotation that the bone had at first is kept.
  Bone->SetLocalRotation(Bone->LocalRotation() * Quaternion::AngleAxis(angle - LastAngle, Vector3::Right));
  LastAngle = angle;
}

void WheelFollower::Place(const Ref<Transform>& space, const Vector3& position) {
  PlaceBone(*Bone, space, position + Offset);
}

void TrackWheel::ApplyBone(const Ref<Transform>& root, const Vector3& position) const {
  PlaceBone(*Bone, root, position + BoneOffset);
}

void TrackWheels::Update(const Ref<Transform>& root, float speed, float maxStretch) {
  CastWheelRays(*root);
  LiftOverBumps(*root);
  // Runs after the bumps, because lifting a pair unevenly can stretch it.
  LimitStretch(maxStretch);
  MoveBones(root, Time::DeltaTime() * speed);
}
// Leaves out only the rays between wheels; LimitStretch still goes through Pairs.
void TrackWheels::UpdateWithoutPairs(const Ref<Transform>& root, float speed, float maxStretch) {
  CastWheelRays(*root);
  LimitStretch(maxStretch);
  MoveBones(root, Time::DeltaTime() * speed);
}

float TrackWheels::TiltFactor(const Transform& root) {
  // Y is the cosine of the tilt. The factor stays 1 up to about 72 degrees, is 0.5 at a cosine of
  // 0.15, and 0 from 90 degrees on.
  return Mathf::Clamp01(root.InverseTransformDirection(Vector3::Up).Normalized().Y / 0.3f);
}

void TrackWheels::CastWheelRays(const Transform& root) {
  const float droop = TiltFactor(root) * Droop;
  for (TrackWheel& wheel : Wheels) {
    const Vector3 start = root.TransformPoint(Raised(wheel.Position, RayLift));
    const Vector3 end = root.TransformPoint(Raised(wheel.Position, -droop));
    RaycastHit hit;
    if (CastTo(start, end, hit)) {
      const float share = Mathf::Clamp01(hit.Distance / Vector3::Distance(start, end));
      wheel.TargetHeight = wheel.Position.Y + RayLift - share * (Droop + RayLift);
    } else {
      wheel.TargetHeight = wheel.Position.Y - droop;
    }
  }
}

void TrackWheels::LiftOverBumps(const Transform& root) {
  for (const TrackWheelPair& pair : Pairs) LiftPairOverBump(root, pair, RayLift);
}

/// Raises the lower of two neighbours, because the track keeps them together.
void TrackWheels::LimitStretch(float maxStretch) {
  for (const TrackWheelPair& pair : Pairs) {
    TrackWheel &first = *pair.First, &second = *pair.Second;
    const Vector3 apart = AtHeight(first.Position - second.Position, first.TargetHeight - second.TargetHeight);
    const float longest = maxStretch * pair.RestLength;
    // Written as a negation so that a NaN also leaves the pair alone.
    if (!(apart.Magnitude() > longest)) continue;
    // Pythagoras gives the height difference that is still allowed. For wheels 1 m apart and a
    // limit of 1.04 it is about 0.29 m. The lower bound of 0 keeps the root valid when the level
    // distance alone exceeds the limit.
    const float height = std::sqrt(std::max(longest * longest - apart.X * apart.X - apart.Z * apart.Z, 0.0f));
    if (first.TargetHeight < second.TargetHeight) {
      first.TargetHeight = second.TargetHeight - height;
    } else {
      second.TargetHeight = first.TargetHeight - height;
    }
  }
}

void TrackWheels::MoveBones(const Ref<Transform>& root, float step) {
  for (TrackWheel& wheel : Wheels) {
    const float way = wheel.TargetHeight - wheel.Current.Y;
    // The last step lands exactly on the target, so a wheel does not swing around it.
    wheel.Current.Y = std::fabs(way) <= step ? wheel.TargetHeight : wheel.Current.Y + std::copysign(step, way);
    wheel.ApplyBone(root, wheel.Current);
  }
  // Followers come after the wheels to use the heights of this update. One without a wheel stays
  // where it is.
  for (WheelFollower& follower : Followers) {
    if (follower.Reference) follower.Place(root, follower.Reference->Current);
  }
}

void TrackWheels::SetDistance(float distance) {
  Distance = distance;
  auto spin = [&](SpinningWheel& wheel) {
    // `distance` is the total, not a step. 0.5 at a radius of 0.25 gives 2 radians, about 115
    // degrees. Wheels without a radius do not turn.
    if (wheel.Radius > 0) wheel.Rotate(distance / wheel.Radius / Mathf::Deg2Rad);
  };
  for (SpinningWheel& wheel : SpinningWheels) spin(wheel);
  for (WheelFollower& follower : Followers) spin(follower);
}

}  // namespace game
