#pragma once

#include "framework/framework.h"
#include "platform/physics/collider.h"

namespace game {

/// An edge of a box, and its projection onto the plane of the current test.
struct BoxEdge {
  Vector3 Start, End;
  std::array<Vector2, 2> Segment;

  BoxEdge(const Vector3& start, const Vector3& end) : Start(start), End(end), Segment{TopView(start), TopView(end)} {}
  static Vector2 TopView(const Vector3& v) { return {v.X, v.Z}; }
};

/// Pushes two vehicles apart if their boxes overlap when seen from above, from the front and from the side. The boxes
/// are shrunk a little. `Last` returns the results of the latest test.
class ConvexCollision {
 public:
  static constexpr float ImpulseScale = 1, MinSeparationSpeed = 2;  // m/s

  static bool Resolve(Rigidbody& bodyA, const BoxCollider& boxA, Rigidbody& bodyB, const BoxCollider& boxB);
  static bool Detect(const Rigidbody& bodyA, const BoxCollider& boxA, const Rigidbody& bodyB, const BoxCollider& boxB);

  static void BuildEdges(const BoxCollider& box, std::vector<BoxEdge>& edges);
  static void CrossEdges();
  static bool OverlapTopView();
  static bool OverlapFrontView();
  static bool OverlapSideView();

  static bool SegmentIntersection2D(Vector2 p1, Vector2 p2, Vector2 q1, Vector2 q2, Vector2& point,
                                    bool includeCollinear);
  static float Cross2D(Vector2 a, Vector2 b) { return a.X * b.Y - a.Y * b.X; }
  static Vector3 LocalPoint(const Transform& transform, float x, float y, float z);

  struct State {
    Vector3 ContactPoint, ContactNormal, ContactTangentNormal;  // ContactNormal is horizontal
    std::vector<BoxEdge> EdgesA, EdgesB;
    std::vector<Vector2> Crossings;
    Vector2 ChordStart, ChordEnd;  // the two crossings with the greatest distance
    float ChordLengthSquared = 0;
  };
  static State& Last();
};

/// Lets two bodies push each other in every step. The velocity of BodyA is calculated from its movement.
class CollisionTestRig : public Behaviour {
 public:
  Ref<Rigidbody> BodyA, BodyB;
  FIELDS(Behaviour, BodyA, BodyB)

  Vector3 LastPositionA;

  void FixedUpdate() override;
};

}  // namespace game
