/*
 * Checks how a spectator's camera moves from vehicle to vehicle and from mode to mode. The first
 * test calls the choice of the next vehicle directly with lists of names. The other two send keys
 * and clicks through a running world and then look at marker components: CameraTargetMarker on the
 * watched vehicle and a mode marker on the camera. Their steps build on each other, so each one
 * starts from the vehicle and mode that the one before has left.
 */
#include "battle/camera/modes/spectator_camera.h"

#include <gtest/gtest.h>

#include "battle/camera/camera_world.h"
#include "battle/camera/modes/camera_modes.h"
#include "battle/camera/modes/mode_test.h"
#include "battle/input/cursor_rules.h"
#include "battle/vehicle/vehicle_state.h"
#include "model/battle/player.h"
#include "model/groups.h"
#include "platform/machine/application.h"
#include "platform/machine/files.h"

using namespace game;
using test::StandIn;

namespace {

using SpectatorCameraTest = CameraModesTest;

}  // namespace

TEST(SpectatorCamera, SelectsTheNextVehicleByName) {
  const std::vector<std::string> names{"B", "A", "C"};
  struct Case {
    std::optional<std::size_t> Current;
    int Step;
    std::size_t Next;
  };
  // The results are indices into the unsorted list, but the order is that of the names: A is 1, B
  // is 0 and C is 2. Step 1 goes forward and step 0 goes back, both wrapping round, so back from A
  // gives C. Without a current vehicle the choice starts at an end: A going forward, C going back.
  for (const Case& c : {Case{1, 1, 0}, Case{1, 0, 2}, Case{2, 1, 1}, Case{{}, 1, 1}, Case{{}, 0, 2}}) {
    EXPECT_EQ(SpectatorCamera::PickNext(names, c.Current, c.Step), c.Next);
  }
  // Equal names must not trap the round: from the first Beth it goes to the second, and only then
  // to Carl.
  std::size_t current = 0;
  for (std::size_t next : {1, 2, 3, 0}) {
    current = SpectatorCamera::PickNext({"Anna", "Beth", "Beth", "Carl"}, current, 1);
    EXPECT_EQ(current, next);
  }
}

TEST_F(SpectatorCameraTest, SpectatorsSwitchVehiclesAndModesByKeys) {
  auto name = [&](StandIn& vehicle, std::string text) {
    // The name belongs to the player, and the vehicle is tied to it by joining the player's group.
    IEntity& player = world.Engine().CreateEntity("Player");
    player.AddOwnGroup<PlayerGroupComponent>();
    player.AddComponentOf<NameComponent>([&](auto& component) { component.Name = text; });
    vehicle.Entity.JoinGroup<PlayerGroupComponent>(player);
  };
  StandIn third(world, {0, 0, 30});
  name(target, "Beth");
  name(other, "Carl");
  name(third, "Anna");
  auto watched = [](StandIn& vehicle) { return vehicle.Entity.HasComponentOf<CameraTargetMarker>(); };
  Tap({KeyCode::Period});
  EXPECT_TRUE(watched(other));
  PressMouse(0);
  world.Frame();
  ReleaseMouse(0);
  EXPECT_TRUE(watched(third)) << "begins again";
  Tap({KeyCode::Comma});
  EXPECT_TRUE(watched(other));
  world.Run(1);

  Tap({KeyCode::M});
  EXPECT_TRUE(world.IsIn<OrbitModeMarker>());
  Tap({KeyCode::M});
  EXPECT_TRUE(world.IsIn<FreeModeMarker>());
  PressMouse(1);  // the right button looks around in this mode
  world.Frame();
  ReleaseMouse(1);
  EXPECT_TRUE(world.IsIn<FreeModeMarker>() && watched(other));
  IEntity& dialog = world.Engine().CreateEntity("Dialog");
  dialog.AddComponentOf<DialogOpenMarker>();
  // The same click is made twice. With the dialog open Carl stays watched; once the marker is gone
  // the click moves on.
  for (bool isOpen : {true, false}) {
    PressMouse(0);
    world.Frame();
    ReleaseMouse(0);
    world.Frame();
    EXPECT_EQ(watched(other), isOpen) << "the click belongs to the dialog";
    if (isOpen) dialog.RemoveComponentOf<DialogOpenMarker>();
  }
  other.Watch();
  Tap({KeyCode::M});
  world.Run(1);
  EXPECT_TRUE(world.IsIn<FollowModeMarker>());

  Tap({KeyCode::F12});
  world.Of<ScreenshotComponent>().Number = 1;  // as after a restart of the game
  Tap({KeyCode::F12});
  EXPECT_TRUE(File::Exists(Application::LocalDataPath() / "Battle 2.png"));

  target.Entity.AddComponentOf<DriveInputComponent>();  // while the player drives, this key has no effect
  Tap({KeyCode::Period});
  EXPECT_TRUE(watched(other));
}

TEST_F(SpectatorCameraTest, FollowsThePlayersVehicleWhenItAppears) {
  IEntity& vehicle = *world.Add({.IsOwn = true}).Vehicle;
  // One press of M leaves follow mode for orbit mode, two lead on to free mode. Each round must
  // end in follow mode on the player's own vehicle, which is also where the next round begins.
  for (int presses : {1, 2}) {
    for (bool watchesAnother : {true, false}) {
      SCOPED_TRACE(FormatText("{0} {1}", presses, watchesAnother));
      world.Run(1);
      vehicle.RemoveComponentOf<DriveInputComponent>();
      for (int i = 0; i < presses; ++i) Tap({KeyCode::M});
      if (watchesAnother) target.Watch();
      world.Run(1);
      vehicle.AddComponentOf<DriveInputComponent>();
      world.Run(1);
      EXPECT_TRUE(world.IsIn<FollowModeMarker>() && vehicle.HasComponentOf<CameraTargetMarker>());
    }
  }
}
