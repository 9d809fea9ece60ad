/*
 * Checks when the message panel is shown, read from a single animator flag. Requests and blocks
 * are first set by hand, and then arise from the vehicle's state, cursor events, announcements and
 * hints. A block hides the panel whatever requests exist, and timed reasons end by themselves as
 * the test runs time forward.
 */
#include "battle/hud/messages/message_presenter.h"

#include <gtest/gtest.h>

#include "battle/hud/hud_test.h"
#include "battle/input/cursor_rules.h"
#include "model/battle/player.h"
#include "ui/animation/clips.h"

namespace game {
namespace {

class MessagePresenterTest : public HudTest {
 protected:
  HudMessagePresenter& panel = Widget<HudMessagePresenter>();
  bool IsShown() const { return panel.GetComponent<Animator>()->GetBool(ShownFlag); }
};

TEST_F(MessagePresenterTest, RequestsShowThePanelAndBlocksHideIt) {
  panel.ClearReasons();
  panel.AddRequest("A", false);
  // Adding a request again has no further effect, so the single removal below is enough to hide
  // the panel.
  panel.AddRequest("A", false);
  EXPECT_TRUE(IsShown());
  panel.AddBlock("B", false);
  EXPECT_FALSE(IsShown());
  panel.RemoveBlock("B", false);
  EXPECT_TRUE(IsShown());

  panel.GetGameObject()->SetActive(false);
  panel.RemoveRequest("A", false);
  EXPECT_TRUE(IsShown());  // the animator gets the state when it is enabled again
  panel.GetGameObject()->SetActive(true);
  EXPECT_FALSE(IsShown());
  panel.Reapply();
  EXPECT_TRUE(panel.GetComponent<Animator>()->GetBool(HudMessagePresenter::ModeFlag));
}

TEST_F(MessagePresenterTest, ShowsWhileThePlayerCannotDrive) {
  IEntity& vehicle = OwnVehicle();
  EXPECT_TRUE(IsShown());
  vehicle.AddComponentOf<ControlEnabledComponent>();
  EXPECT_FALSE(IsShown());
  vehicle.AddComponentOf<DestroyedComponent>();
  EXPECT_TRUE(IsShown());
  IEntity& options = Entity<>();
  Send<CursorNeededEvent>(options);
  EXPECT_FALSE(IsShown());
  Send<CursorReturnedEvent>(options);
  EXPECT_TRUE(IsShown());
  World().DeleteEntity(vehicle);
  EXPECT_FALSE(IsShown());
  // Returning the cursor lifts the block but must not bring back a request that went with the
  // deleted vehicle.
  Send<CursorNeededEvent>(options);
  Send<CursorReturnedEvent>(options);
  EXPECT_FALSE(IsShown()) << "the player has no vehicle to drive";
}

TEST_F(MessagePresenterTest, EachAnnouncementHasItsFullTime) {
  OwnVehicle().AddComponentOf<ControlEnabledComponent>();
  IEntity& battle = Entity<>();
  HudAnnouncementEvent announcement;
  announcement.Seconds = 2;
  Send(battle, announcement);
  Run(1.5f);
  // Sent at 1.5 seconds, this one lasts until 3.5, so the panel is still shown at 3 although the
  // first ended at 2.
  Send(battle, announcement);
  Run(1.5f);
  EXPECT_TRUE(IsShown());
  Run(1);
  EXPECT_FALSE(IsShown());
}

TEST_F(MessagePresenterTest, HintAppearsOnceForSomeSeconds) {
  OwnVehicle().AddComponentOf<ControlEnabledComponent>();
  Run(0.1f);
  EXPECT_FALSE(IsShown());
  IEntity& player = Entity<LocalPlayerComponent>();
  Frame();
  EXPECT_TRUE(IsShown());
  Run(9.5f);
  EXPECT_TRUE(IsShown());
  Run(1);
  EXPECT_FALSE(IsShown());

  Send<HudHintEvent>(player);
  Run(6);
  Send<HudHintEvent>(player);
  // Twelve seconds have passed since the first hint, more than one hint lasts, so only the repeat
  // keeps the panel visible.
  Run(6);
  EXPECT_TRUE(IsShown());
  Tap(KeyCode::LeftAlt);
  EXPECT_FALSE(IsShown());
  Run(10);
  EXPECT_FALSE(IsShown());
}

TEST_F(MessagePresenterTest, HintTimerRestartsWhenThePlayerCanDriveAgain) {
  IEntity& vehicle = OwnVehicle();
  vehicle.AddComponentOf<ControlEnabledComponent>();
  Entity<LocalPlayerComponent>();
  Run(1);
  vehicle.RemoveComponentOf<ControlEnabledComponent>();
  // These 11 seconds would outlast the hint if its time ran on without control.
  Run(11);
  vehicle.AddComponentOf<ControlEnabledComponent>();
  EXPECT_TRUE(IsShown());
  Run(10.5f);
  EXPECT_FALSE(IsShown());
}

}  // namespace
}  // namespace game
