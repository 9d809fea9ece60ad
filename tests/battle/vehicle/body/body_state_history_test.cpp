/*
 * Checks that a body whose motion has turned into NaN gets its last recorded values back. One test
 * goes through the static lookup by object, the other calls the instance directly and gives it no
 * rigid body.
 */
#include "battle/vehicle/body/body_state_history.h"

#include <gtest/gtest.h>

#include "platform/runtime/runtime.h"
#include "support/expected_errors.h"

using namespace game;

TEST(BodyStateHistory, RestoresTheLastValidValues) {
  Runtime runtime;
  test::ExpectErrors(1);
  Ref<GameObject> object = GameObject::Create("Root")->Child("Body");
  Ref<Rigidbody> body = object->AddComponent<Rigidbody>();
  // A null object counts as handled and yields true, while an object without a history yields
  // false.
  EXPECT_TRUE(BodyStateHistory::CheckObject(nullptr));
  EXPECT_FALSE(BodyStateHistory::CheckObject(object));
  Ref<BodyStateHistory> history = object->AddComponent<BodyStateHistory>();
  history->Init(body, object->GetTransform(), 7);
  EXPECT_EQ(BodyStateHistory::TransformPath(object->GetTransform()), "/Root/Body");

  body->SetPosition({1, 2, 3});
  body->SetVelocity({4, 5, 6});
  EXPECT_FALSE(BodyStateHistory::CheckObject(object));
  // No frame runs after the passing check above, so that check must have recorded the values
  // restored here. One NaN component brings back the whole vector.
  body->SetVelocity({std::numeric_limits<float>::quiet_NaN(), 0, 0});
  EXPECT_TRUE(BodyStateHistory::CheckObject(object));
  EXPECT_TRUE(body->Velocity().Equals({4, 5, 6}));
  EXPECT_TRUE(body->Position().Equals({1, 2, 3}));
  EXPECT_EQ(history->LogCount, 1);
}

TEST(BodyStateHistory, RestoresNoRotationBeforeTheFirstCapture) {
  Runtime runtime;
  test::ExpectErrors(1);
  Ref<GameObject> object = GameObject::Create("Body");
  Ref<BodyStateHistory> history = object->AddComponent<BodyStateHistory>();
  history->Init(nullptr, object->GetTransform(), 7);
  object->GetTransform()->SetRotation({std::numeric_limits<float>::quiet_NaN(), 0, 0, 1});
  EXPECT_TRUE(history->Check());
  EXPECT_EQ(object->GetTransform()->Rotation(), Quaternion::Identity);
}
