/*
 * Checks the lookup of vehicle parts by name, which ignores case and reaches nested and inactive
 * objects.
 */
#include "battle/vehicle/body/vehicle_colliders.h"

#include <gtest/gtest.h>

#include "platform/runtime/runtime.h"

using namespace game;

TEST(VehicleColliders, AreFoundByNameIgnoringCase) {
  Runtime runtime;
  Ref<GameObject> root = GameObject::Create("Tank");
  Ref<GameObject> bounds = root->Child("Hidden")->Child("BOUNDS");
  bounds->AddComponent<BoxCollider>()->Center = {0, 1, 0};
  root->GetTransform()->SetPosition({5, 0, 0});
  bounds->SetActive(false);
  // The collider's own centre (0, 1, 0) is moved by the root's position (5, 0, 0), giving (5, 1,
  // 0).
  EXPECT_EQ(VehicleColliders::BoundsCentre(root), Vector3(5, 1, 0));
  EXPECT_EQ(VehicleColliders::FindChild(root, "tank"), root);
  EXPECT_THROW(VehicleColliders::PartCollider(root, 2), ChildNotFoundException);
}
