/*
 * Checks the camera that moves to the gun while the left Shift key is held and back to the follow
 * camera on release. The tests step through the approach, the zoom at the gun, the return and the
 * early end when the weapon is deleted. They also check what the camera hides at the gun, how it
 * copes with slow frames and invalid settings, and when the mouse may aim. SightSettings have to
 * be on the weapon before the key is pressed, and SightHoldingMarker on the weapon tells that the
 * camera has arrived.
 */
#include "battle/camera/modes/sight_camera.h"

#include <gtest/gtest.h>

#include "battle/camera/camera_world.h"
#include "battle/input/action_names.h"
#include "battle/input/cursor_rules.h"
#include "battle/input/input_service.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/weapons/barrels/barrel_pose.h"
#include "battle/weapons/sight.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/model_parts.h"
#include "platform/graphics/camera_view.h"

using namespace game;
using test::BattleVehicle;
using test::CameraWorld;
using test::ExpectNear;

// Press and release each get a frame of their own, so that the input sees the key both down and
// up.
static void Tap(CameraWorld& world, KeyCode key) {
  Press(key);
  world.Frame();
  Release(key);
  world.Frame();
}

TEST(SightCamera, MovesToTheGunAndBack) {
  CameraWorld world;
  world.LevelGround();
  Transform& camera = world.AddCamera();
  BattleVehicle tank = world.Add({.IsOwn = true});
  tank.Weapon->AddComponentOf<SightSettings>([](auto& settings) {
    settings = SightSettings();
    settings.YawLimit = 30;
    settings.YawLimitApplied = 20;
  });
  const Ref<GameObject> aerial = GameObject::Create("Aerial");
  tank.Vehicle->RemoveComponentIfPresent<AttachedObjectComponent>();
  tank.Vehicle->AddComponentOf<AttachedObjectComponent>([&](auto& part) { part.Instance = aerial->GetTransform(); });
  // Sets up a bookmark on this key, so that the later tap on Keypad3 has something to call up
  // while the sight is in use.
  Press(KeyCode::RightControl);
  Tap(world, KeyCode::Keypad3);
  Release(KeyCode::RightControl);
  world.Run(1);
  // Taken after a second at rest, as the start of the approach and later as the place to return
  // to.
  const CameraPose before{camera.Position(), camera.Rotation()};
  const float fieldOfView = world.Of<CameraComponent>().FieldOfView();
  const Vector3 gun =
      BarrelPose(tank.Weapon->GetComponentOf<MuzzlePoints>(), tank.Weapon->GetComponentOf<SceneObjectComponent>())
          .AxisPoint();

  Press(KeyCode::LeftShift);
  world.Frame(0.01f);
  ExpectNear(camera.Position(), before.Position, 0.01f);
  for (int i = 0; i < 20; ++i) world.Frame(0.01f);
  // After the first frame, which leaves the camera at its start, 20 frames of 0.01 s bring it
  // exactly half way. The next 21 frames complete the approach.
  ExpectNear(camera.Position(), (before.Position + gun) * 0.5f, 0.01f);
  // 40 is beyond both limits. The stored offset is cut to YawLimit, 30, while the camera itself
  // turns only by YawLimitApplied, 20.
  tank.Weapon->GetComponentOf<SightState>().YawOffset = 40;
  for (int i = 0; i < 21; ++i) world.Frame(0.01f);
  EXPECT_TRUE(tank.Weapon->HasComponentOf<SightHoldingMarker>());
  ExpectNear(camera.Position(), gun, 0.001f);
  EXPECT_NEAR(camera.EulerAngles().Y, 20, 0.01f);
  EXPECT_EQ(tank.Weapon->GetComponentOf<SightState>().YawOffset, 30);
  // The zoom is not finished on arrival: the field of view is about 45 degrees here and goes on
  // down to 15 during the next second.
  EXPECT_NEAR(world.Of<CameraComponent>().FieldOfView(), 45, 1);
  for (int i = 0; i < 100; ++i) world.Frame(0.01f);
  EXPECT_NEAR(world.Of<CameraComponent>().FieldOfView(), 15, 0.01f);
  const Ref<Camera> view = world.Of<CameraComponent>().Camera;
  EXPECT_FALSE(view->View().Shows(*tank.Vehicle->GetComponentOf<AttachedPartComponent>().Part->GetGameObject()))
      << "the camera is inside the turret";
  EXPECT_FALSE(view->View().Shows(*aerial)) << "it can be in front of a turret that points backwards";
  EXPECT_TRUE(view->View().Shows(*tank.Weapon->GetComponentOf<MuzzlePoints>().CurrentSeen()->GetGameObject()))
      << "the gun's effects are there";

  const Vector3 way(0, 0, 30);
  // The vehicle moves while the camera is at the gun. The return must therefore lead to a place
  // relative to the vehicle, and not to the position saved before the approach.
  tank.Body().SetPosition(tank.Body().Position() + way);
  Release(KeyCode::LeftShift);
  for (int i = 0; i < 24; ++i) world.Frame(0.01f);  // zooming out by 30 degrees at 120 degrees/s takes 0.25 s
  EXPECT_TRUE(world.IsIn<SightModeMarker>());
  world.Frame(0.01f);
  world.Frame(0.01f);
  EXPECT_TRUE(world.IsIn<FollowModeMarker>());
  ExpectNear(camera.Position(), before.Position + way, 0.1f);
  // Leaving the sight has to undo all it changed on the camera: the field of view is exactly the
  // old one and no object stays hidden.
  EXPECT_EQ(view->FieldOfView, fieldOfView);
  EXPECT_TRUE(view->Hidden.empty());

  BattleVehicle foe = world.Add({.Position = {50, 0, 0}, .Side = 2});
  foe.Weapon->AddComponentOf<SightSettings>();
  Press(KeyCode::LeftShift);
  world.Run(1);
  EXPECT_TRUE(world.IsIn<SightModeMarker>());
  Tap(world, KeyCode::Keypad3);
  world.Engine().DeleteEntity(*foe.Weapon);
  EXPECT_TRUE(world.IsIn<SightModeMarker>()) << "bookmarks and other weapons do not end it";
  // The key is still held and no frame runs in between, so deleting the weapon must itself end the
  // mode.
  world.Engine().DeleteEntity(*tank.Weapon);
  EXPECT_TRUE(world.IsIn<FollowModeMarker>());
}

TEST(SightCamera, MovesAsSmoothlyAsItsVehicle) {
  CameraWorld world;
  world.LevelGround();
  Transform& camera = world.AddCamera();
  BattleVehicle tank = world.Add({.IsOwn = true});
  tank.Weapon->AddComponentOf<SightSettings>();
  Press(KeyCode::LeftShift);
  Press(KeyCode::W);
  world.Run(4);
  for (int i = 0; i < 20; ++i) {
    const float before = camera.Position().Z;
    world.Frame(1 / 144.0f);
    // The step times 144 is the camera's speed in m/s. A camera that missed a frame would give 0
    // and then twice the speed, even if its average were right.
    EXPECT_NEAR((camera.Position().Z - before) * 144, tank.Speed(), 0.5f) << i;
  }
}

TEST(SightCamera, DoesNotShowTheInsideOfTheTurretAfterASlowFrame) {
  CameraWorld world;
  world.LevelGround();
  world.AddCamera();
  BattleVehicle tank = world.Add({.IsOwn = true});
  tank.Weapon->AddComponentOf<SightSettings>().EnterDuration = 0.1f;
  world.Run(1);
  Press(KeyCode::LeftShift);
  world.Frame(0.01f);
  // This single frame is longer than the whole approach of 0.1 s. The turret must be hidden in the
  // same frame in which the camera arrives, or its inside would be seen once.
  world.Frame(0.2f);
  EXPECT_TRUE(tank.Weapon->HasComponentOf<SightHoldingMarker>());
  EXPECT_FALSE(
      Camera::Main()->View().Shows(*tank.Vehicle->GetComponentOf<AttachedPartComponent>().Part->GetGameObject()));
}

TEST(SightCamera, ReturnsFromTheGunWithInvalidSettings) {
  for (float bad : {0.0f, std::numeric_limits<float>::quiet_NaN()}) {
    CameraWorld world;
    world.LevelGround();
    world.AddCamera();
    BattleVehicle tank = world.Add({.IsOwn = true});
    IEntity& second = world.AddGun(*tank.Vehicle);
    world.Run(1);
    for (IEntity* gun : {tank.Weapon, &second}) {
      // With a rate of 0 the zoom would never get back, and NaN makes every ordered comparison
      // false, so a simple check for values that are too small does not catch it. Both guns get
      // the bad values, so neither can supply a valid one.
      gun->AddComponentOf<SightSettings>([&](auto& settings) { settings.ExitFovRate = settings.SightFovTo = bad; });
    }
    Press(KeyCode::LeftShift);
    world.Run(2);
    // The zoom still ends at 15 degrees, so the bad target value is not used.
    EXPECT_NEAR(world.Of<CameraComponent>().FieldOfView(), 15, 0.01f);
    Release(KeyCode::LeftShift);
    world.Run(1);
    EXPECT_TRUE(world.IsIn<FollowModeMarker>());
  }
}

namespace {
/// Enables the mouse again, as the battle's display does while no panel is open.
struct MouseLookSystem : EntityLookup {
  MouseLookSystem() { On<&MouseLookSystem::Resume>(); }
  void Resume(MouseLookResumeEvent&, Node&) { Injected<IInputService>()->ActivateContext(InputContexts::MouseLook); }
};
}  // namespace

TEST(Sight, TheMouseDoesNotAimWhileTheSightIsRaised) {
  // The system is registered while the world is being built, so it is there to answer the event
  // that gives the mouse back.
  test::BattleWorld world([](IEngineService& engine) { engine.RegisterSystem<MouseLookSystem>(); });
  world.LevelGround();
  world.Options().AddComponentOf<CursorLockSetting>();
  BattleVehicle tank = world.Add({.IsOwn = true});
  tank.Weapon->AddComponentOf<SightSettings>();
  auto mouseAims = [&] {
    // The axis is set again before each frame, so a result of 0 means that the input service holds
    // the movement back, not that the mouse is still.
    SetAxis(PointerAxes::MouseX, 1);
    world.Frame();
    return Injected<IInputService>()->AxisValue(TurretActions::Pointer, false) != 0;
  };
  EXPECT_TRUE(mouseAims());
  Press(KeyCode::LeftShift);
  Press(KeyCode::W);
  // After 0.2 s the camera is still on its way to the gun. The 0.5 s that follow are enough to
  // arrive, and the mouse aims again.
  world.Run(0.2f);
  EXPECT_FALSE(mouseAims());
  world.Run(0.5f);
  EXPECT_TRUE(mouseAims());
  EXPECT_TRUE(tank.Weapon->HasComponentOf<SightHoldingMarker>());
  // W was pressed before the mouse was switched off and is never released, so the vehicle must
  // have kept driving all the time.
  EXPECT_GT(tank.Speed(), 3) << "keys that are held go on counting";
}
