/*
 * Tests two boxes for overlap by projecting their edges onto three planes and looking for
 * crossings, then pushes the bodies apart with forces. Each view leaves its longest chord between
 * crossings in a shared state, from which the contact point and normals are derived. The next view
 * overwrites that chord, so the order of the steps in the detection matters. The results stay in
 * the state until the next test.
 */
#include "battle/vehicle/contacts/convex_collision.h"

#include "battle/vehicle/safe_physics.h"

namespace game {

REGISTER(CollisionTestRig);

static PerRun<ConvexCollision::State> state;

ConvexCollision::State& ConvexCollision::Last() { return *state; }

Vector3 ConvexCollision::LocalPoint(const Transform& transform, float x, float y, float z) {
  return transform.TransformPoint({x, y, z});
}

void ConvexCollision::BuildEdges(const BoxCollider& box, std::vector<BoxEdge>& edges) {
  const Vector3 size = box.Size, centre = box.Center;
  // Half of the size, shrunk to 90 percent, and the height by a further 70 percent. A box 2 m high
  // gets a half height of 0.63 m instead of 1 m.
  const Vector3 half(size.X * 0.5f * 0.9f, size.Y * 0.5f * 0.9f * 0.7f, size.Z * 0.5f * 0.9f);
  Ref<Transform> transform = box.GetTransform();
  std::array<Vector3, 8> corners;  // four around the top, then four around the bottom
  // The corners go round in a ring, so that each one shares an edge with the next and the last
  // with the first.
  constexpr std::array<Vector2, 4> around{Vector2(-1, -1), {1, -1}, {1, 1}, {-1, 1}};
  for (int i = 0; i < 8; ++i) {
    Vector2 side = around[i % 4];
    corners[i] = LocalPoint(*transform, centre.X + side.X * half.X, centre.Y + (i < 4 ? half.Y : -half.Y),
                            centre.Z + side.Y * half.Z);
  }
  for (int i = 0; i < 4; ++i) edges.emplace_back(corners[i], corners[(i + 1) % 4]);
  for (int i = 0; i < 4; ++i) edges.emplace_back(corners[4 + i], corners[4 + (i + 1) % 4]);
  // The upright edges join each top corner to the bottom corner with the same position in the
  // ring.
  for (int i = 0; i < 4; ++i) edges.emplace_back(corners[i], corners[4 + i]);
}

void ConvexCollision::CrossEdges() {
  State& last = *state;
  last.Crossings.clear();
  for (const BoxEdge& a : last.EdgesA) {
    for (const BoxEdge& b : last.EdgesB) {
      Vector2 point;
      if (SegmentIntersection2D(a.Segment[0], a.Segment[1], b.Segment[0], b.Segment[1], point, false)) {
        last.Crossings.push_back(point);
      }
    }
  }
  last.ChordLengthSquared = 0;
  for (Vector2 from : last.Crossings) {
    for (Vector2 to : last.Crossings) {
      float squared = (to - from).SqrMagnitude();
      // Crossings closer than 0.01 mm count as one point. With fewer than two distinct crossings
      // the length stays 0, which the views take as no overlap.
      if (squared < 1e-10f || squared <= last.ChordLengthSquared) continue;
      last.ChordLengthSquared = squared;
      last.ChordStart = from;
      last.ChordEnd = to;
    }
  }
}

template <class View>
static bool Overlap(View view) {
  // Replaces the projections of both boxes, because the crossings are always computed from
  // `Segment`.
  for (auto* edges : {&state->EdgesA, &state->EdgesB}) {
    for (BoxEdge& edge : *edges) edge.Segment = {view(edge.Start), view(edge.End)};
  }
  ConvexCollision::CrossEdges();
  return state->ChordLengthSquared > 0;
}

bool ConvexCollision::OverlapTopView() {
  // Needs no projection of its own, since the constructor of `BoxEdge` has already filled
  // `Segment` with the top view. It therefore has to run before the other two views.
  CrossEdges();
  return state->ChordLengthSquared > 0;
}
bool ConvexCollision::OverlapFrontView() {
  return Overlap([](const Vector3& v) { return Vector2(v.X, v.Y); });
}
bool ConvexCollision::OverlapSideView() {
  return Overlap([](const Vector3& v) { return Vector2(v.Z, v.Y); });
}

bool ConvexCollision::Detect(const Rigidbody& bodyA, const BoxCollider& boxA, const Rigidbody&,
                             const BoxCollider& boxB) {
  State& last = *state;
  last.EdgesA.clear();
  last.EdgesB.clear();
  BuildEdges(boxA, last.EdgesA);
  BuildEdges(boxB, last.EdgesB);
  if (!OverlapTopView()) return false;
  Vector2 chord = last.ChordEnd - last.ChordStart;
  // The cross product with the up axis gives a horizontal normal at right angles to the chord. A
  // chord along Z gives a normal along X.
  last.ContactNormal = Vector3::Cross(Vector3(chord.X, 0, chord.Y).Normalized(), Vector3::Up);
  Vector2 middle = (last.ChordStart + last.ChordEnd) * 0.5f;
  last.ContactPoint.X = middle.X;
  last.ContactPoint.Z = middle.Y;

  // The side view has to come last, because the height and the second normal below are read from
  // its chord.
  if (!OverlapFrontView() || !OverlapSideView()) return false;
  auto pointToA = [&](Vector3& normal) {
    // Turns a normal that points away from body A. The height of the contact point is not yet set
    // at the first call, which does no harm because that normal is horizontal.
    if (Vector3::Dot(normal, last.ContactPoint - bodyA.Position()) > 0) normal = -normal;
  };
  pointToA(last.ContactNormal);
  last.ContactPoint.Y = (last.ChordStart.Y + last.ChordEnd.Y) * 0.5f;
  chord = last.ChordEnd - last.ChordStart;
  // In the side view the chord's X is the world's Z. The result has no X component and is at right
  // angles to the chord in that plane.
  last.ContactTangentNormal = Vector3::Cross(Vector3(0, chord.Y, chord.X).Normalized(), Vector3::Left);
  pointToA(last.ContactTangentNormal);
  return true;
}

bool ConvexCollision::Resolve(Rigidbody& bodyA, const BoxCollider& boxA, Rigidbody& bodyB, const BoxCollider& boxB) {
  if (!Detect(bodyA, boxA, bodyB, boxB)) return false;
  const State& last = *state;
  float ratio = bodyB.Mass() / bodyA.Mass();
  // Only the velocity of A is used. The test rig calls this a second time with the bodies swapped,
  // so that each one takes the role of A.
  Vector3 closing = -bodyA.GetPointVelocity(last.ContactPoint);
  Vector3 stop = Vector3::Project(closing, last.ContactNormal);
  Vector3 changeA, changeB;
  // The normal points to A, so a positive product means that A is moving towards the contact. With
  // B twice as heavy, a ratio of 2, and A closing at 4 m/s, A changes by 4 m/s and B by 1 m/s.
  if (Vector3::Dot(stop, last.ContactNormal) > 0) {
    changeA = stop * (0.5f * ImpulseScale * ratio);
    changeB = -stop * (0.5f * ImpulseScale / ratio);
  }
  // Tops up the speed of A along the normal. With equal masses and A already leaving at 0.5 m/s,
  // 1.5 m/s are added to reach 2 m/s.
  float missing = MinSeparationSpeed * ratio - stop.Magnitude();
  if (missing > 0) changeA += missing * last.ContactNormal;

  float seconds = Time::FixedDeltaTime();
  // A force acts for one fixed step, so the change of speed times mass is divided by the step: 2
  // m/s for 1000 kg in 0.02 s takes 100000 N.
  PhysicsUtil::AddForceAtPositionSafe(bodyA, changeA * bodyA.Mass() / seconds, last.ContactPoint);
  PhysicsUtil::AddForceAtPositionSafe(bodyB, changeB * bodyB.Mass() / seconds, last.ContactPoint);
  Vector3 slide = Vector3::Project(closing, last.ContactTangentNormal);
  // Takes 5 percent off the speed of A against the second normal, and leaves B alone.
  if (Vector3::Dot(slide, last.ContactTangentNormal) > 0) {
    PhysicsUtil::AddForceAtPositionSafe(bodyA, slide * (0.5f * 0.1f * bodyA.Mass() / seconds), last.ContactPoint);
  }
  return true;
}

bool ConvexCollision::SegmentIntersection2D(Vector2 p1, Vector2 p2, Vector2 q1, Vector2 q2, Vector2& point,
                                            bool includeCollinear) {
  auto isZero = [](float x) { return Mathf::Approximately(x, 0); };
  point = Vector2::Zero;
  Vector2 r = p2 - p1, s = q2 - q1;
  float denominator = Cross2D(r, s), offset = Cross2D(q1 - p1, r);
  if (!isZero(denominator)) {
    // `t` and `u` are the positions of the crossing along the segments, from 0 to 1. For (0,0) to
    // (2,0) and (1,-1) to (1,1) both are 0.5 and the point is (1,0).
    float t = Cross2D(q1 - p1, s) / denominator, u = offset / denominator;
    if (!(0 <= t && t <= 1 && 0 <= u && u <= 1)) return false;
    point = p1 + t * r;
    return true;
  }
  // Parallel segments end here, as do edges seen end-on, whose projection is a single point.
  // `point` stays zero for them.
  if (!isZero(offset) || !includeCollinear) return false;
  float alongR = Vector2::Dot(q1 - p1, r), alongS = Vector2::Dot(p1 - q1, s);
  return (0 <= alongR && alongR <= Vector2::Dot(r, r)) || (0 <= alongS && alongS <= Vector2::Dot(s, s));
}

void CollisionTestRig::FixedUpdate() {
  Vector3 position = BodyA->Position();
  // A zero vector stands for no earlier position, so the first step sets no velocity.
  if (LastPositionA != Vector3::Zero) BodyA->SetVelocity((position - LastPositionA) / Time::FixedDeltaTime());
  LastPositionA = position;
  if (!BodyB) return;
  Ref<BoxCollider> boxA = BodyA->GetComponentInChildren<BoxCollider>();
  Ref<BoxCollider> boxB = BodyB->GetComponentInChildren<BoxCollider>();
  ConvexCollision::Resolve(*BodyA, *boxA, *BodyB, *boxB);
  ConvexCollision::Resolve(*BodyB, *boxB, *BodyA, *boxA);
}

}  // namespace game
