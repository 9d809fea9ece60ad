#include <gtest/gtest.h>

#include "platform/physics/contacts.h"
#include "platform/physics/physics.h"
#include "platform/runtime/runtime.h"

using namespace platform;

namespace {

/// Records which objects touch its object.
struct Bell : Behaviour, ContactListener {
  int Rings = 0;
  std::string Inside;
  void OnCollisionEnter(const Collision& collision) override { ++Rings; }
  void OnTriggerEnter(const Ref<Collider>& other) override { Inside = other->Name(); }
  void OnTriggerExit(const Ref<Collider>& other) override { Inside = ""; }
};

}  // namespace

/// A crate falls through a light barrier onto the floor. Then a ray finds it, a force pushes it, and it is deactivated.
TEST(PhysicsTour, ACrateFallsIsFoundAndIsPushed) {
  Runtime runtime;
  GameObject::Create("Floor", [](GameObject& floor) {
    auto box = floor.AddComponent<BoxCollider>();  // static, because there is no rigid body
    box->Size = {20, 1, 20};
    box->Center = {0, -0.5f, 0};
  });
  auto barrier = GameObject::Create("Barrier", [](GameObject& barrier) {
    barrier.AddComponent<BoxCollider>()->IsTrigger = true;  // reports objects, but does not stop them
    barrier.AddComponent<Bell>();
    barrier.GetTransform()->SetPosition({0, 3, 0});
  });
  auto crate = GameObject::Create("Crate", [](GameObject& crate) {
    crate.AddComponent<BoxCollider>();
    crate.AddComponent<Rigidbody>()->SetMass(20);
    crate.AddComponent<Bell>();
    crate.GetTransform()->SetPosition({0, 4.5f, 0});
  });
  auto body = crate->GetComponent<Rigidbody>();
  auto seen = barrier->GetComponent<Bell>();

  runtime.Advance(0.4f, 0.02f);
  EXPECT_EQ(seen->Inside, "Crate");
  EXPECT_LT(body->Velocity().Y, -3);

  runtime.Advance(2, 0.02f);
  EXPECT_EQ(seen->Inside, "");
  EXPECT_EQ(crate->GetComponent<Bell>()->Rings, 1);
  EXPECT_NEAR(body->Position().Y, 0.5f, 0.01f);  // lies on the floor
  EXPECT_TRUE(body->IsSleeping());

  RaycastHit hit;
  ASSERT_TRUE(Physics::Raycast({-5, 0.5f, 0}, Vector3::Right, hit));
  EXPECT_EQ(hit.Rigidbody(), body);
  EXPECT_NEAR(hit.Distance, 4.5f, 0.01f);
  EXPECT_LT(hit.Normal.X, -0.999f);

  for (int i = 0; i < 25; ++i) {  // 400 N for half a second, reduced by friction
    body->AddForce({400, 0, 0});
    runtime.FixedStep();
  }
  EXPECT_GT(body->Velocity().X, 2);

  crate->SetActive(false);
  EXPECT_FALSE(Physics::Raycast({-5, 0.5f, 0}, Vector3::Right, hit));
  EXPECT_FALSE(hit.Collider);
}
