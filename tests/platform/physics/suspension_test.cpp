/*
 * Drops a vehicle on ten ray springs and checks that it settles level and then accelerates evenly.
 * In each fixed step Springs casts its rays down from the hull, turns their compression into
 * forces on the rigid body and counts the rays that hit. The test sets Drive only after the
 * vehicle has come to rest.
 */
#include <gtest/gtest.h>

#include "platform/physics/physics.h"
#include "platform/runtime/runtime.h"

using namespace platform;

namespace {

/// Holds a hull up with springs. Each spring is a ray: the shorter it is, the stronger it pushes.
struct Springs : Behaviour {
  static constexpr float Length = 1.3f, Rest = 1, Damping = 1500;
  static constexpr int Count = 5;  // on each side
  float Drive = 0;
  std::array<float, 2 * Count> Last = {};
  int Touching = 0;

  void FixedUpdate() override {
    auto body = GetComponent<Rigidbody>();
    Touching = 0;
    for (int i = 0; i < 2 * Count; ++i) {
      Vector3 origin = GetTransform()->TransformPoint({i % 2 ? 1.2f : -1.2f, Rest, 2 - 1.0f * (i / 2)});
      RaycastHit hit;
      // Only the ground is on layer 11. The rays start inside the hull's box, which is on layer 15
      // and must not be hit.
      bool touches = Physics::Raycast(origin, -GetTransform()->Up(), hit, Length, 1 << 11);
      float pressed = touches ? Length - hit.Distance : 0;
      // At the rest height each spring is pressed by 0.3 and carries a tenth of the weight: 2000
      // kg give 6540 N/m and 1962 N.
      float stiffness = body->Mass() * 9.81f / ((Length - Rest) * 2 * Count);
      // The divisor 0.02 is the step that the test passes to Advance.
      float force = (pressed - Last[i]) * Damping / 0.02f + pressed * stiffness;
      Last[i] = pressed;
      if (!touches) continue;
      ++Touching;
      // A spring that expands quickly gets a negative force, which would pull the vehicle down.
      body->AddForceAtPosition(GetTransform()->Up() * std::max(force, 0.0f), origin);
      body->AddForceAtPosition(GetTransform()->Forward() * Drive, origin);
    }
  }
};

}  // namespace

TEST(Suspension, CarriesAVehicleAtItsRestHeight) {
  Runtime runtime;
  GameObject::Create("Ground", [](GameObject& o) {
    o.AddComponent<BoxCollider>()->Size = {200, 2, 200};
    o.GetTransform()->SetPosition({0, -1, 0});
    o.Layer = 11;
  });
  auto vehicle = GameObject::Create("Vehicle", [](GameObject& o) {
    o.AddComponent<Rigidbody>()->SetMass(2000);
    o.AddComponent<Springs>();
    o.Child("Hull", [](GameObject& hull) {
      auto box = hull.AddComponent<BoxCollider>();
      box->Size = {2.8f, 1, 4.8f};
      box->Center = {0, 1.1f, 0};
      hull.Layer = 15;
    });
    o.GetTransform()->SetPosition({0, 1, 0});
  });
  auto body = vehicle->GetComponent<Rigidbody>();
  auto springs = vehicle->GetComponent<Springs>();
  runtime.Advance(5, 0.02f);
  EXPECT_NEAR(body->Position().Y, 0, 0.01f);
  EXPECT_GT(vehicle->GetTransform()->Up().Y, 0.9999f);
  EXPECT_EQ(springs->Touching, 10);
  EXPECT_LT(body->Velocity().Magnitude(), 0.01f);

  springs->Drive = 2000 * 2 / 10.0f;  // accelerates the vehicle by 2 m/s²
  runtime.Advance(3, 0.02f);
  EXPECT_NEAR(body->Velocity().Z, 6, 0.3f);
  EXPECT_NEAR(body->Position().X, 0, 0.01f);
  EXPECT_GT(vehicle->GetTransform()->Up().Y, 0.99f);
}
