/*
 * Checks overlap and push between two vehicle hulls, and the plane geometry of crossing segments.
 * The fixture builds boxes with a rigid body, and the tests hand pairs of them straight to the
 * collision code without running a physics step. The effect of a push is therefore read from the
 * accumulated force.
 */
#include "battle/vehicle/contacts/convex_collision.h"

#include <gtest/gtest.h>

#include "platform/physics/rigidbody.h"
#include "platform/runtime/runtime.h"

using namespace game;

namespace {

class VehicleBoxes : public testing::Test {
 protected:
  struct Box {
    Ref<Rigidbody> Body;
    Ref<BoxCollider> Shape;
  };
  Box Make(const Vector3& place, float mass = 1000, float heading = 0) {
    Ref<GameObject> object = GameObject::Create("Hull", [&](GameObject& hull) {
      hull.GetTransform()->SetPose(place, Quaternion::Euler(0, heading, 0));
      hull.AddComponent<BoxCollider>()->Size = {3, 1, 5};
      hull.AddComponent<Rigidbody>()->SetMass(mass);
    });
    return {object->GetComponent<Rigidbody>(), object->GetComponent<BoxCollider>()};
  }
  /// Returns how a push changes the velocities of both boxes.
  static std::pair<Vector3, Vector3> Push(const Box& a, const Box& b) {
    EXPECT_TRUE(ConvexCollision::Resolve(*a.Body, *a.Shape, *b.Body, *b.Shape));
    // Turns the force into the change of velocity it causes within one step of 0.02 s.
    auto change = [](Rigidbody& body) { return body.AccumulatedForce() * (0.02f / body.Mass()); };
    return {change(*a.Body), change(*b.Body)};
  }

  Runtime runtime;
};

}  // namespace

TEST_F(VehicleBoxes, OverlapWhenTheirReducedBoxesOverlap) {
  Box a = Make({0, 0, 0});
  struct Case {
    Vector3 Place;
    float Heading;
    bool DoTouch;
  };
  // The limits lie inside the full size of 3 x 1 x 5. Lengthwise, two half lengths make 5 m, yet
  // contact ends between 4.4 and 4.6. Turned by 90 degrees, 2.5 + 1.5 makes 4 m, yet it ends
  // between 3.5 and 3.7.
  for (const Case& c :
       {Case{{0.1f, 0.01f, 4.4f}, 0, true}, Case{{0.1f, 0.01f, 4.6f}, 0, false}, Case{{2.6f, 0.01f, 0.1f}, 0, true},
        Case{{2.8f, 0.01f, 0.1f}, 0, false}, Case{{0.1f, 0.6f, 4}, 0, true}, Case{{0.1f, 0.66f, 4}, 0, false},
        Case{{0.1f, 0.01f, 3.5f}, 90, true}, Case{{0.1f, 0.01f, 3.7f}, 90, false}}) {
    Box b = Make(c.Place, 1000, c.Heading);
    EXPECT_EQ(ConvexCollision::Detect(*a.Body, *a.Shape, *b.Body, *b.Shape), c.DoTouch)
        << c.Place.ToText() << c.Heading;
  }
}

TEST_F(VehicleBoxes, ChangeEachOthersSpeedAccordingToTheirMasses) {
  Box light = Make({0, 0, 0}, 1000), heavy = Make({0.1f, 0.01f, 4.4f}, 2000);
  auto [resting, untouched] = Push(light, heavy);
  EXPECT_NEAR(resting.Z, -4, 0.01f);  // moves away from a vehicle of twice its mass at 4 m/s
  EXPECT_NEAR(untouched.Magnitude(), 0, 1e-4f);

  // A fresh pair is needed, because no step runs that would clear the forces gathered by the first
  // one.
  Box fast = Make({0, 0, 0}, 1000), other = Make({0.1f, 0.01f, 4.4f}, 2000);
  fast.Body->SetVelocity({0, 0, 10});
  auto [braked, pushed] = Push(fast, other);
  EXPECT_NEAR(braked.Z, -10, 0.6f);  // a little less, because the boxes slide along each other
  EXPECT_NEAR(pushed.Z, 2.5f, 0.01f);
}

TEST(SegmentIntersection, FindsThePointWhereTwoSegmentsCross) {
  struct Case {
    Vector2 P1, P2, Q1, Q2;
    bool Plain, WithCollinear;
  };
  // It is shared by all cases: after the first has left (1, 1) in it, the second expects (0, 0)
  // again, so an old result must not survive.
  Vector2 point;
  // The second pair overlaps on one line from 1 to 2, which counts only with the flag. In the last
  // pair the lines would meet at (1.5, 1.5), beyond the end of the first segment at (1, 1).
  for (const Case& c :
       {Case{{0, 0}, {2, 2}, {0, 2}, {2, 0}, true, true}, Case{{0, 0}, {2, 0}, {1, 0}, {3, 0}, false, true},
        Case{{0, 0}, {2, 0}, {0, 1}, {2, 1}, false, false}, Case{{0, 0}, {1, 0}, {2, 0}, {3, 0}, false, false},
        Case{{0, 0}, {1, 1}, {3, 0}, {0, 3}, false, false}}) {
    EXPECT_EQ(ConvexCollision::SegmentIntersection2D(c.P1, c.P2, c.Q1, c.Q2, point, true), c.WithCollinear);
    EXPECT_EQ(ConvexCollision::SegmentIntersection2D(c.P1, c.P2, c.Q1, c.Q2, point, false), c.Plain);
    EXPECT_EQ(point, c.Plain ? Vector2(1, 1) : Vector2(0, 0));
  }
}
