
/*
 * Runs two motion components in the same scene: one cancels the rotation of its object, the other
 * moves a target to the place under the mouse pointer. The follower finds its camera by name and
 * leaves the target alone until there is one.
 */
#include "extras/fx/motion/cursor_follower.h"

#include <gtest/gtest.h>

#include "fx/motion/object_facing.h"
#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"

using namespace game;

TEST(CursorFollower, FollowsTheMouseAndStaysUpright) {
  Runtime runtime;
  Ref<GameObject> flag = GameObject::Create("Flag"), star = GameObject::Create("Star");
  flag->AddComponent<KeepUpright>();
  star->GetTransform()->SetPosition({0, 0, 10});
  auto follower = star->AddComponent<CursorFollower>();
  follower->Target = star->GetTransform();
  follower->Offset = {100, 0, 0};
  flag->GetTransform()->SetRotation(Quaternion::Euler(30, 40, 50));
  // Pointer plus offset is (960, 540), the centre of a 1920 by 1080 screen, so the target should
  // end straight in front of the camera.
  MovePointer(860, 540);
  runtime.Frame(0.1f);
  EXPECT_EQ(flag->GetTransform()->Rotation(), Quaternion::Identity);
  EXPECT_EQ(star->GetTransform()->Position(), Vector3(0, 0, 10));  // unchanged, because there is no camera yet
  Ref<Camera> camera = GameObject::Create(std::string(CursorFollower::CameraName))->AddComponent<Camera>();
  camera->GetTransform()->SetPosition({3, 0, 0});
  runtime.Advance(5, 0.05f);
  // X comes from the camera at 3, while the depth of 10 is kept.
  EXPECT_NEAR(Vector3::Distance(star->GetTransform()->Position(), {3, 0, 10}), 0, 0.01f);
}
