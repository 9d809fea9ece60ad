/*
 * Follows the state of a body in both directions: an owner sends it, and a receiver takes it over
 * from an event or from a stored component. The body jumps to a received position at once, while a
 * child object closes the gap over the following frames. The last test places the body with mouse
 * clicks.
 */
#include "extras/devtools/physics/body_state_sync.h"

#include <gtest/gtest.h>

#include "battle/vehicle/body/vehicle_body.h"
#include "devtools/tools_world.h"
#include "platform/graphics/camera.h"
#include "platform/machine/testing.h"

namespace game {
namespace {

class BodyStateSyncTest : public testing::Test {
 protected:
  BodyStateSyncTest() {
    // Without gravity the body does not fall, so its positions can be compared exactly.
    body->UseGravity = false;
    entity.AddComponentOf<RigidbodyComponent>([&](auto& component) { component.Rigidbody = body; });
    world.Frame(0.1f);
  }

  // Members are initialised in this order, and the later ones need the world and the crate.
  test::ToolsWorld world{"BodyStateSync"};
  IEntity& entity = world.Entity();
  Ref<GameObject> crate = GameObject::Create("Crate");
  Ref<Rigidbody> body = crate->AddComponent<Rigidbody>();
  Ref<CorrectionSmoother> smoother = crate->Child("Look")->AddComponent<CorrectionSmoother>();
};

TEST_F(BodyStateSyncTest, TheOwnerSendsEverySecondAndAfterAFastChange) {
  const auto& sent = world.Watch("BodyStateEvent");
  entity.AddComponentOf<BodyOwnerMarker>();
  // This speed is exactly 5, as 9 + 16 = 25. The 0.1 added along Z below puts it just above 5.
  body->SetVelocity({3, 4, 0});
  world.Run(0.2f);
  EXPECT_EQ(sent.size(), 0u);
  body->SetVelocity({3, 4, 0.1f});
  world.Run(0.9f);
  EXPECT_EQ(sent.size(), 1u);
  world.Run(0.3f);
  EXPECT_EQ(sent.size(), 2u);
}

TEST_F(BodyStateSyncTest, FormerOwnerStopsSendingAndReceives) {
  const auto& sent = world.Watch("BodyStateEvent");
  entity.AddComponentOf<BodyOwnerMarker>();
  world.Run(1.5f);
  entity.RemoveComponentOf<BodyOwnerMarker>();  // another machine takes over the body
  const std::size_t before = sent.size();
  // Three seconds are enough for an owner to send several times, so an unchanged count shows that
  // sending has stopped.
  world.Run(3);
  EXPECT_EQ(sent.size(), before);
  entity.AddComponentOf<BodyStateComponent>();
  BodyStateEvent event;
  event.State.Position = {8, 0, 7};
  entity.ScheduleEvent(event);
  EXPECT_EQ(body->Position(), Vector3(8, 0, 7));
}

TEST_F(BodyStateSyncTest, TheBodyJumpsAndItsVisibleChildFollowsSmoothly) {
  entity.AddComponentOf<BodyStateComponent>([](auto& first) { first.State.Position = {0, 0, 7}; });
  // The state must be stored before this marker, since adding the marker applies it and uses the
  // marker up.
  entity.AddComponentOf<BodyStatePendingMarker>();
  EXPECT_EQ(body->Position(), Vector3(0, 0, 7));
  EXPECT_FALSE(entity.HasComponentOf<BodyStatePendingMarker>());

  entity.AddComponent(smoother);
  BodyStateEvent event;
  event.State.Position = {8, 0, 7};
  entity.ScheduleEvent(event);
  EXPECT_EQ(body->Position(), Vector3(8, 0, 7));
  EXPECT_EQ(smoother->GetTransform()->Position(), Vector3(4, 0, 7)) << "half of the way in 0.1 s";
  world.Frame(0.1f);
  // The gap of 8 was halved to 4 and is now halved again to 2, which gives 8 - 2 = 6.
  EXPECT_EQ(smoother->GetTransform()->Position(), Vector3(6, 0, 7));
  // The center of mass lags with the child: 6 - 8 = -2.
  EXPECT_EQ(body->CenterOfMass(), Vector3(-2, 0, 0));
}

TEST_F(BodyStateSyncTest, AClickMovesTheBodyToTheGround) {
  world.Ground({20, 1, 0}, {4, 2, 4});
  const auto eye = GameObject::Create("Eye");
  eye->Tag = "MainCamera";
  eye->AddComponent<Camera>();
  eye->GetTransform()->SetPosition({20, 30, 0});
  eye->GetTransform()->SetEulerAngles({90, 0, 0});
  crate->AddComponent<ClickPlacement>();
  const auto click = [&](float x) {
    MovePointer(x, 540);
    Tap(KeyCode::Mouse0);
    world.Frame(), world.Frame();
  };
  // So far to the left the ray misses the ground, and the body stays where it is.
  click(10);
  EXPECT_EQ(body->Position(), Vector3::Zero);
  // Set so that the zero velocity after the click proves that placing stops the body.
  body->SetVelocity({1, 0, 0});
  click(960);
  EXPECT_LT(Vector3::Distance(body->Position(), {20, 2.5f, 0}), 0.01f);
  EXPECT_EQ(crate->GetTransform()->Forward(), Vector3::Left);
  EXPECT_EQ(body->Velocity(), Vector3::Zero);
  // The body is near X = 20 by now, so this child has not jumped along with it.
  EXPECT_LT(smoother->GetTransform()->Position().X, 5);
}

}  // namespace
}  // namespace game
