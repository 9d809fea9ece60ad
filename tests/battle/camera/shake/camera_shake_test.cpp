/*
 * Checks how shakes begin, fade, add up and end on the camera. Some tests start impulses on a
 * ShakeDriver directly, others go through CameraShakeTarget with a preset, and the rest send
 * battle events and let the systems start the shake. The results are read from the driver: its
 * list of running impulses and the local offset of its transform. Many steps reuse the same
 * driver, so counts include whatever earlier steps have left running.
 */
#include "battle/camera/shake/camera_shake.h"

#include "battle/camera/camera_world.h"
#include "battle/camera/shake/shake_triggers.h"
#include "battle/vehicle/contacts/impact_report.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/fire_states.h"
#include "battle/weapons/hits/impact_event.h"
#include "model/groups.h"

using namespace game;
using test::CameraWorld;
using test::ExpectNear;

namespace {

// Members are built in the order of their declaration, so the world exists before the two drivers,
// and the constructor's body can already hand the first driver to the camera. The second driver
// belongs to no camera until a test connects it.
class CameraShakeTest : public testing::Test {
 protected:
  CameraShakeTest() {
    world.Camera().AddComponentOf<CameraShakeTarget>([&](auto& target) { target.Driver = driver; });
    world.Options().AddComponentOf<CameraShakeSetting>([](auto& setting) { setting.Enabled = true; });
    preset.Enabled = true;
    preset.Magnitude = preset.Roughness = 5;
    preset.FadeOutTime = 1;
    preset.PositionInfluence = preset.RotationInfluence = Vector3::One;
  }
  static Ref<ShakeDriver> Driver(std::string name) {
    // Each driver gets a parent of its own, so its local position is exactly its distance from
    // rest, which is what Shaken() measures.
    return GameObject::Create("Rest")->Child(name)->AddComponent<ShakeDriver>();
  }
  float Shaken() { return driver->GetTransform()->LocalPosition().Magnitude(); }
  CameraShakeTarget& Target() { return world.Of<CameraShakeTarget>(); }
  CameraShakeSetting& Setting() { return world.Options().GetComponentOf<CameraShakeSetting>(); }

  CameraWorld world;
  Ref<ShakeDriver> driver = Driver("Camera"), second = Driver("Second");
  ShakePreset preset;
};

}  // namespace

TEST_F(CameraShakeTest, FadesOutAtTwiceTheGivenSpeed) {
  driver->Shake(5, 7, 0, 1);
  // The fade-out of 1 s really takes 0.5 s: at 0.4 s there is still some movement, at 0.6 s the
  // impulse is gone and the transform is back at rest.
  world.Run(0.4f);
  EXPECT_GT(Shaken(), 0);
  EXPECT_GT(driver->GetTransform()->LocalEulerAngles().Magnitude(), 0);
  world.Run(0.2f);
  EXPECT_TRUE(driver->Impulses().empty());
  EXPECT_EQ(Shaken(), 0);
  ExpectNear(driver->GetTransform()->LocalEulerAngles(), {}, 1e-6f);

  driver->Shake(5, 7, 0, 0);  // has no duration
  world.Run(0.1f);
  EXPECT_TRUE(driver->Impulses().empty());

  driver->Shake(5, 7, 0.2f, 0.3f);
  world.Run(0.1f);
  // At 0.1 s a fade-in of 0.2 s that runs at double speed is just ending, so both sides of that
  // boundary are accepted.
  EXPECT_TRUE(driver->Impulses()[0]->IsFadingIn() || driver->Impulses()[0]->Fade >= 1);
  world.Run(0.3f);
  EXPECT_TRUE(driver->Impulses().empty());
}

TEST_F(CameraShakeTest, NeverExceedsItsStrength) {
  // With no fade-out, or a very short one, a single step of the fade can pass its end. The offset
  // must stay within the strength of 5 even then.
  for (float fadeOut : {0.0f, 0.005f}) {
    driver->Shake(5, 7, 0.2f, fadeOut);
    for (int frame = 0; frame < 60; ++frame) {
      world.Frame();
      EXPECT_LE(driver->RotationOffset.Magnitude(), 5);
    }
    EXPECT_TRUE(driver->Impulses().empty());
  }
}

TEST_F(CameraShakeTest, HoldsUntilItsFadeOutStarts) {
  // A shake from StartShake has no end of its own: after 3 s it is still at full strength, and
  // only StartFadeOut lets it go. A fade-out of zero removes it in the next frame.
  ShakeImpulsePointer held = driver->StartShake(5, 7, 0);
  world.Run(3);
  EXPECT_EQ(held->State(), ShakeImpulseState::Sustained);
  EXPECT_EQ(held->Fade, 1);
  held->StartFadeOut(0);
  world.Frame();
  EXPECT_TRUE(driver->Impulses().empty());
}

TEST_F(CameraShakeTest, StaysOutOfWalls) {
  for (const Vector3& side : {Vector3::Right, Vector3::Up, Vector3::Forward}) {
    world.Ground(side * 0.8f, Vector3::One);  // the wall is 0.3 m away on this side
    world.Ground(side * -0.8f, Vector3::One);
  }
  // The strength is ten times that of the other tests, yet the offset must stay below a tenth of
  // the 0.3 m of free space.
  driver->StartShake(50, 7, 0);
  for (int i = 0; i < 100; ++i) {
    world.Frame();
    EXPECT_LT(Shaken(), 0.03f);
  }
}

TEST_F(CameraShakeTest, ShortensItsFadesToFitTheDuration) {
  preset.FadeInTime = 0.2f;
  preset.FadeOutTime = 0.5f;
  struct Case {
    float Duration, In, Out;
  };
  // The fade-out gets what the fade-in leaves, up to its own length: of 0.4 s, 0.2 go to the
  // fade-in and 0.2 to the fade-out instead of 0.5. If the duration is shorter than the fade-in,
  // as with 0.1 s, the fade-in is dropped and the fade-out takes it all.
  for (const Case& c : {Case{0.1f, 0, 0.1f}, Case{0.4f, 0.2f, 0.2f}, Case{1, 0.2f, 0.5f}}) {
    Target().PlayForDuration(Setting(), preset, c.Duration);
    EXPECT_NEAR(driver->Impulses().back()->FadeInTime, c.In, 1e-6f);
    EXPECT_NEAR(driver->Impulses().back()->FadeOutTime, c.Out, 1e-6f);
  }
  Setting().Enabled = false;
  Target().PlayForDuration(Setting(), preset, 1);
  // No frame has run since the loop, so its three impulses are all still listed, and the call with
  // the setting switched off has added none.
  EXPECT_EQ(driver->Impulses().size(), 3u);

  Setting().Enabled = true;
  Target().PlayForDuration(Setting(), preset, 0.2f);  // exactly as long as the fade-in
  preset.FadeOutTime = 0;
  Target().Play(Setting(), preset);
  world.Run(1);
  EXPECT_TRUE(driver->Impulses().empty()) << "everything ends";
}

TEST_F(CameraShakeTest, ImpactsOnAWatchedVehicleDoNotAddUp) {
  test::BattleVehicle foe = world.Add({.Position = {0, 0, 20}});
  auto strike = [&]<class Event>(const Event& event) {
    Event sent = event;
    world.Engine().ScheduleEvent(sent, *foe.Vehicle);
    world.Frame();
    return driver->Impulses().size();
  };
  EXPECT_EQ(strike(ImpactEvent()), 0u);
  CameraTarget::Watch(*foe.Vehicle);
  // A contact report starts a shake only if none is running, so the second one leaves the count at
  // 1. A hit does not wait for that and adds a second impulse beside the first.
  EXPECT_EQ(strike(ImpactReportEvent()), 1u);
  EXPECT_EQ(strike(ImpactReportEvent()), 1u) << "it still shakes";
  EXPECT_EQ(strike(ImpactEvent()), 2u) << "a hit starts it anew";
  world.Run(1);
  EXPECT_FALSE(world.Camera().HasComponentOf<CameraShakeRequest>());
  Setting().Enabled = false;
  EXPECT_EQ(strike(ImpactEvent()), 0u);
}

TEST_F(CameraShakeTest, AContinuousPushShakesUntilItEnds) {
  test::BattleVehicle own = world.Add({.IsOwn = true});
  // A scale of 1 must still shake after 2 s, so the push is held and not a single jolt. A scale of
  // 0 without a direction ends it, and so must the loss of the vehicle, after which no further
  // event can come.
  auto push = [&](float scale) {
    ShakeDirectionEvent event;
    if (scale > 0) event.Direction = Vector3::Right;
    event.Scale = scale;
    world.Engine().ScheduleEvent(event, *own.Vehicle);
    world.Run(2);
    return Shaken();
  };
  EXPECT_GT(push(1), 0);
  EXPECT_EQ(push(0), 0);
  EXPECT_GT(push(1), 0);
  world.Engine().DeleteEntity(*own.Vehicle);
  world.Run(2);
  EXPECT_TRUE(driver->Impulses().empty());
}

TEST_F(CameraShakeTest, ShakesAlongADirectionInWorldSpace) {
  preset.PositionInfluence = Vector3::Forward;
  preset.RotationInfluence = Vector3::Up;
  driver->GetTransform()->Parent()->SetRotation(Quaternion::Euler(0, 90, 0));
  // The direction is turned into the space of the driver's parent. With the parent turned by 90
  // degrees, the world's right is its forward, and the preset's forward influence is laid along
  // it. Up is the same in both spaces.
  auto [along, across] = Target().DirectionalInfluence(Vector3::Right, preset);
  ExpectNear(along, Vector3::Forward, 1e-5f);  // the camera looks to the right
  ExpectNear(across, Vector3::Up, 1e-5f);
  ExpectNear(Target().DirectionalInfluence(Vector3::Up, preset).Position, Vector3::Up, 1e-5f);
}

TEST_F(CameraShakeTest, HardLandingsShakeMore) {
  IEntity& vehicle = world.Engine().CreateEntity("Vehicle");
  vehicle.AddOwnGroup<VehicleGroupComponent>();
  vehicle.AddComponentOf<DriveInputComponent>();
  preset.ScaleMin = 10;
  preset.ScaleMax = 30;
  preset.RelayThreshold = 25;
  vehicle.AddComponentOf<ShakePreset>([&](auto& component) { component = preset; });
  Ref<ShakeRelay> relay = second->GetGameObject()->AddComponent<ShakeRelay>();
  relay->Driver = second;
  world.Engine().CreateEntity("Relay").AddComponent(relay);
  // The events take effect without a frame, so the newest impulse can be read at once. A landing
  // below ScaleMin also starts one, with a scale of 0.
  auto land = [&](float value) {
    ImpactReportEvent event;
    event.NormalSpeedSquared = value;
    world.Engine().ScheduleEvent(event, vehicle);
    return driver->Impulses().back()->MagnitudeScale;
  };
  EXPECT_EQ(land(5), 0);
  // The scale runs from 0 at ScaleMin to 1 at ScaleMax: (20 - 10) / (30 - 10) = 0.5. The value 99
  // is cut to 1.
  EXPECT_EQ(land(20), 0.5f);
  // The relay passes a shake to the second driver only above its threshold of 25, so 20 does not
  // reach it and 99 does.
  EXPECT_TRUE(second->Impulses().empty());
  EXPECT_EQ(land(99), 1);
  EXPECT_EQ(second->Impulses().size(), 1u);
}

TEST_F(CameraShakeTest, ShotsShakeWithoutFurtherSettings) {
  test::BattleVehicle own = world.Add({.IsOwn = true}), foe = world.Add({.Position = {0, 0, 20}});
  auto shoot = [&](test::BattleVehicle& tank) {
    BarrelDirectionEvent shot;
    world.Engine().ScheduleEvent(shot, *tank.Weapon);
    return driver->Impulses().size();
  };
  // Counts are compared with the one before the shots, so impulses from setting up the vehicles do
  // not matter. The weapon gets no preset here and the player's own shot must still add one.
  std::size_t before = driver->Impulses().size();
  EXPECT_EQ(shoot(foe), before);
  EXPECT_EQ(shoot(own), before + 1);
}

TEST_F(CameraShakeTest, AShakeOfAHeldTriggerEndsOnlyOnce) {
  IEntity& vehicle = world.Engine().CreateEntity("Vehicle");
  vehicle.AddOwnGroup<VehicleGroupComponent>();
  vehicle.AddComponentOf<DriveInputComponent>();
  IEntity& weapon = world.Engine().CreateEntity("Weapon");
  weapon.JoinGroup<VehicleGroupComponent>(vehicle);
  weapon.AddComponentOf<ShakePreset>([&](auto& component) { component = preset; });
  weapon.AddComponentOf<FirePressedState>();
  world.Run(2);
  EXPECT_EQ(driver->Impulses().size(), 1u);
  weapon.RemoveComponentOf<FirePressedState>();
  world.Run(1);
  EXPECT_TRUE(driver->Impulses().empty());

  ShakeImpulsePointer another = driver->StartShake(1, 1, 0);  // reuses the same impulse
  world.Engine().ScheduleEventOfType<FireStoppedEvent>(weapon);
  world.Run(2);
  // The weapon has already ended its own shake, so a later stop event must not fade out an impulse
  // that now serves someone else.
  EXPECT_TRUE(another->Sustain);
}
