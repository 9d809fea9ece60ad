/*
 * Lets a check straighten a slightly turned object with a box collider, then draws its box and its
 * sphere as gizmos.
 */
#include "extras/devtools/scene/collider_gizmos.h"

#include <gmock/gmock.h>

#include "devtools/scene/drawing_test.h"
#include "platform/core/testing.h"
#include "platform/graphics/draw_log.h"
#include "platform/physics/collider.h"
#include "platform/runtime/runtime.h"

namespace game {
namespace {

using namespace test;

TEST(ColliderGizmos, DrawsCollidersAndStraightensBoxes) {
  Runtime runtime;
  const auto object = GameObject::Create("Wall");
  object->GetTransform()->SetPosition({1, 0, 0});
  object->GetTransform()->SetEulerAngles({0, 1, 0});
  object->AddComponent<BoxCollider>()->Center = {0, 2, 0};
  object->AddComponent<SphereCollider>()->Radius = 3;
  object->AddComponent<ColliderTransformCheck>();
  runtime.Frame(0.1f);
  // The turn of one degree is gone, and one log line was written.
  EXPECT_EQ(object->GetTransform()->Rotation(), Quaternion::Identity);
  EXPECT_EQ(LogLines().size(), 1u);

  object->AddComponent<ColliderGizmos>()->OnDrawGizmos();
  ASSERT_EQ(DrawLog::Count(DrawKind::Gizmo), 4);
  // The center is position plus offset, (1, 0, 0) + (0, 2, 0); the second point is the default box
  // size.
  EXPECT_EQ(Drawn(1), (Points{{1, 2, 0}, {1, 1, 1}}));
  // The sphere's radius stands in X.
  EXPECT_EQ(Drawn(3), (Points{{1, 0, 0}, {3, 0, 0}}));
}

}  // namespace
}  // namespace game
