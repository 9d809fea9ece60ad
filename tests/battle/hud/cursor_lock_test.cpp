/*
 * Checks who may show, hide or lock the cursor in battle: the lock setting, the Alt and Insert
 * keys, panels, an open dialog and the window focus. CursorRulesTest builds a bare camera world,
 * and Begin adds the setting before the battle and its vehicle. The tests then press keys or
 * schedule events and compare both cursor values. The last test uses the battle panels to cover
 * mouse look.
 */
#include "battle/camera/camera_world.h"
#include "battle/hud/battle_panels.h"
#include "battle/input/cursor_rules.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/vehicle_state.h"
#include "model/battle/battle.h"
#include "platform/machine/input.h"
#include "services/loop/frame_tickers.h"
#include "services/scene/scene_names.h"

using namespace game;
using enum CursorLockMode;
using test::CameraWorld;

namespace {

class CursorRulesTest : public testing::Test {
 protected:
  /// Starts a battle with a vehicle.
  void Begin(bool lockCursor) {
    world.Options().AddComponentOf<CursorLockSetting>([&](auto& setting) { setting.LockCursor = lockCursor; });
    battle = &world.Engine().CreateEntity("Battle");
    battle->AddComponentOf<BattleComponent>();
    vehicle = &world.Engine().CreateEntity("Vehicle");
    vehicle->AddComponentOf<DriveInputComponent>();
    vehicle->AddComponentOf<PartsShownMarker>();
  }
  void ExpectCursor(bool isVisible, CursorLockMode mode) {
    EXPECT_EQ(*Cursor::Visible, isVisible);
    EXPECT_EQ(*Cursor::LockState, mode) << NameOf(*Cursor::LockState);
  }
  // Runs a frame after the press and another after the release, so both are seen as separate
  // changes.
  void Tap(KeyCode key) {
    Press(key);
    world.Frame();
    Release(key);
    world.Frame();
  }

  CameraWorld world;
  IEntity *battle = nullptr, *vehicle = nullptr;
};

}  // namespace

TEST_F(CursorRulesTest, CursorIsLockedInBattleUnlessAKeyReleasesIt) {
  Begin(true);
  ExpectCursor(false, Locked);
  Press(KeyCode::LeftAlt);
  world.Frame();
  ExpectCursor(true, None);
  Release(KeyCode::LeftAlt);
  world.Frame();
  ExpectCursor(false, Locked);

  // Insert toggles the cursor for good, whereas Alt frees it only while held. Once Insert has
  // freed it, releasing Alt must not lock it again.
  Tap(KeyCode::Insert);
  ExpectCursor(true, None);
  Tap(KeyCode::LeftAlt);
  ExpectCursor(true, None);
  Tap(KeyCode::Insert);
  ExpectCursor(false, Locked);

  world.Engine().ScheduleEventOfType<CursorNeededEvent>(world.Options());
  ExpectCursor(true, Confined);
  world.Engine().ScheduleEventOfType<CursorReturnedEvent>(world.Options());
  ExpectCursor(false, Locked);

  // Without a battle the cursor is free, and Alt no longer locks it on release.
  world.Engine().DeleteEntity(*battle);
  ExpectCursor(true, None);
  Tap(KeyCode::LeftAlt);
  ExpectCursor(true, None);
}

TEST_F(CursorRulesTest, CursorIsLockedAgainForASpectatorAfterAPanel) {
  world.Options().AddComponentOf<CursorLockSetting>([&](auto& setting) { setting.LockCursor = true; });
  world.Engine().CreateEntity("Battle").AddComponentOf<BattleComponent>();
  // There is no vehicle here; releasing Alt is enough to end up with a locked cursor.
  Tap(KeyCode::LeftAlt);
  ExpectCursor(false, Locked);
  world.Engine().ScheduleEventOfType<CursorNeededEvent>(world.Options());
  ExpectCursor(true, Confined);
  world.Engine().ScheduleEventOfType<CursorReturnedEvent>(world.Options());
  ExpectCursor(false, Locked);
}

TEST_F(CursorRulesTest, KeyOnlyHidesTheCursorWithoutTheLockSetting) {
  Begin(false);
  ExpectCursor(true, None);
  Tap(KeyCode::Insert);
  // Only visibility changes; the mode stays None because LockCursor is off.
  ExpectCursor(false, None);
  Tap(KeyCode::Insert);
  ExpectCursor(true, None);
}

TEST_F(CursorRulesTest, CursorIsLockedAgainWhenTheWindowRegainsFocus) {
  Begin(true);
  // Frees the cursor by hand while the window is out of focus, so a locked cursor afterwards can
  // only come from regaining focus.
  auto leave = [&] {
    Focus(false);
    world.Frame();
    Cursor::Visible = true;
    Cursor::LockState = None;
    Focus(true);
    world.Frame();
  };
  leave();
  ExpectCursor(false, Locked);
  battle->AddComponentOf<DialogOpenMarker>();  // the dialog needs the cursor
  leave();
  ExpectCursor(true, None);
  // Showing the vehicle's parts again must not take the cursor from the open dialog. Removing the
  // dialog's marker then locks it at once.
  vehicle->RemoveComponentOf<PartsShownMarker>();
  vehicle->AddComponentOf<PartsShownMarker>();
  ExpectCursor(true, None);
  battle->RemoveComponentOf<DialogOpenMarker>();
  ExpectCursor(false, Locked);
  // A cursor freed with Insert stays free across a change of focus. The second Insert locks it
  // again, which the last check relies on.
  Tap(KeyCode::Insert);
  leave();
  ExpectCursor(true, None);
  Tap(KeyCode::Insert);

  SceneManager::Define(SceneNames[1], [] {});  // the scene for fatal errors
  SceneManager::LoadScene(SceneNames[1]);
  world.Frame();
  Cursor::Visible = true;
  ApplicationFocusEvent event;
  event.HasFocus = true;
  world.Engine().ScheduleEvent(event, world.Options());
  // The focus event changes nothing in this scene: visible was set by hand above, and Locked is
  // left over from the battle.
  ExpectCursor(true, Locked);
}

namespace {

using CursorKeyTest = BattlePanels;

}  // namespace

TEST_F(CursorKeyTest, FreeCursorKeyPausesTheMouseLook) {
  Press(KeyCode::LeftAlt);
  Frame();
  // A request to resume must not restart mouse look while Alt is still held; releasing the key
  // does.
  Send<MouseLookResumeEvent>(options);
  EXPECT_FALSE(Looks());
  Release(KeyCode::LeftAlt);
  Frame();
  EXPECT_TRUE(Looks());
}
