/*
 * Saves camera views on keypad keys while right Control is held, calls them up with the key alone,
 * and checks that the watched vehicle, the mode and the zoom come back. The steps build on each
 * other: keypad 3 keeps a follow view of the first vehicle, and keypad 5 a free view saved later.
 */
#include "battle/camera/modes/camera_bookmarks.h"

#include <gtest/gtest.h>

#include "battle/camera/camera_world.h"
#include "battle/camera/modes/camera_modes.h"
#include "battle/camera/modes/follow_zoom.h"
#include "battle/camera/modes/mode_test.h"
#include "battle/vehicle/vehicle_state.h"

using namespace game;
using test::ExpectNear;

namespace {

using CameraBookmarksTest = CameraModesTest;

}  // namespace

TEST_F(CameraBookmarksTest, BookmarksRestoreTheView) {
  world.Of<FollowZoomComponent>().Curve.SetZoom(0.4f);
  Tap({KeyCode::RightControl, KeyCode::Keypad3});  // releases the modifier key first
  Tap({KeyCode::Keypad4});                         // this key has no saved view
  EXPECT_TRUE(world.IsIn<FollowModeMarker>());
  EXPECT_EQ(world.Of<CameraBookmarks>().Slots.size(), 1u);

  other.Watch();
  Fly<FollowModeMarker>();
  CameraModes::Enter<FreeModeMarker>(world.Camera());
  world.Run(1);
  Vector3 free = camera.Position();
  Tap({KeyCode::RightControl, KeyCode::Keypad5});
  // Moves the zoom away from the saved 0.4, so the check after the recall can't pass by chance.
  world.Of<FollowZoomComponent>().Curve.SetZoom(0);

  Tap({KeyCode::Keypad3});
  EXPECT_TRUE(target.Entity.HasComponentOf<CameraTargetMarker>());
  EXPECT_FALSE(world.Of<CameraTransitionState>().UsePrimarySettings);
  world.Run(1);
  EXPECT_TRUE(world.IsIn<FollowModeMarker>());
  EXPECT_NEAR(world.Of<FollowZoomComponent>().Curve.Zoom(), 0.4f, 1e-5f);

  Tap({KeyCode::Keypad5});
  world.Run(3);
  EXPECT_TRUE(world.IsIn<FreeModeMarker>());
  ExpectNear(camera.Position(), free, 0.02f);

  CameraModes::Enter<FollowModeMarker>(world.Camera());
  other.Watch();
  other.Entity.AddComponentOf<DriveInputComponent>();
  world.Run(1);
  for (KeyCode key : {KeyCode::Keypad5, KeyCode::Keypad3}) {
    Tap({key});
    EXPECT_TRUE(world.IsIn<FollowModeMarker>() && other.Entity.HasComponentOf<CameraTargetMarker>())
        << "the player drives this vehicle";
  }
  other.Entity.RemoveComponentOf<DriveInputComponent>();
  // Leaves follow mode first, so that a recall of the follow view on keypad 3 would show as a
  // change of mode.
  CameraModes::Enter<FreeModeMarker>(world.Camera());

  world.Engine().DeleteEntity(target.Entity);
  Tap({KeyCode::Keypad3});  // the vehicle of this view has left the battle
  EXPECT_TRUE(world.IsIn<FreeModeMarker>());
}
