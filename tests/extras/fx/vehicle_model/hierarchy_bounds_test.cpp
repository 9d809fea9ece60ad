/*
 * Gathers renderers and collider bounds from whole object trees, including deep children, and from
 * several roots at once.
 */
#include "extras/fx/vehicle_model/hierarchy_bounds.h"

#include "fx/vehicle_model/model_parts_world.h"

using namespace test;
using HierarchyBoundsTest = SceneEffectsTest;

TEST_F(HierarchyBoundsTest, BoundsContainAllEnabledColliders) {
  Ref<GameObject> root = GameObject::Create("Root");
  root->AddComponent<MeshRenderer>();
  HierarchyBounds bounds;
  bounds.Gather({root});
  // A renderer alone adds nothing to the bounds, which stay at their default.
  EXPECT_EQ(bounds.Bounds(), Bounds());
  EXPECT_EQ(bounds.Renderers().size(), 1u);
  root->AddComponent<BoxCollider>()->Enabled = false;
  Ref<GameObject> child = root->Child("Child")->Child("Deep");
  child->GetTransform()->SetPosition({4, 0, 0});
  child->AddComponent<BoxCollider>();
  Ref<GameObject> other = GameObject::Create("Other");
  other->AddComponent<BoxCollider>()->Size = {2, 2, 2};
  bounds.Gather({root, other});
  // The disabled collider is left out. The deep child covers 3.5 to 4.5 in X, the other box -1 to
  // 1; together -1 to 4.5, with centre 1.75 and size 5.5.
  EXPECT_EQ(bounds.Bounds(), Bounds({1.75f, 0, 0}, {5.5f, 2, 2}));
}
