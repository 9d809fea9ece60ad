/*
 * Checks the dialog that asks whether to leave a battle: when it opens and closes, what it does to
 * cursor and driving, and which texts it picks. The tests open it through Escape,
 * LeaveQuestionEvent or MenuEntityRequest and then read the widget's texts, which depend on
 * markers on the battle, the player and the enemy. Closing takes time, so a test that goes on
 * afterwards must run half a second first.
 */
#include "battle/hud/confirm_dialog.h"

#include <gtest/gtest.h>

#include "battle/hud/battle_panels.h"
#include "battle/hud/battle_status.h"
#include "battle/hud/score/battle_outcome.h"
#include "battle/input/cursor_rules.h"
#include "framework/engine/event_dispatch.h"
#include "platform/machine/cursor.h"
#include "platform/machine/input.h"
#include "ui/menu/screen_events.h"

namespace game {
namespace {

using ConfirmDialogTest = BattlePanels;

TEST_F(ConfirmDialogTest, DialogTakesCursorAndKeysUntilItCloses) {
  EXPECT_TRUE(Looks());
  Cursor::LockState = CursorLockMode::Locked;
  Cursor::Visible = false;
  Tap(KeyCode::Escape);
  Send<LeaveQuestionEvent>(me);  // the second question must not save the released cursor
  Run(0.5f);
  EXPECT_TRUE(me.HasComponentOf<DialogOpenMarker>());
  EXPECT_TRUE(*Cursor::Visible);
  EXPECT_FALSE(Drives());

  // The cursor returns to its saved state at once, but driving stays blocked and DialogOpenMarker
  // stays on the player until the closing time has passed.
  Tap(KeyCode::Escape);
  EXPECT_EQ(*Cursor::LockState, CursorLockMode::Locked);
  EXPECT_FALSE(*Cursor::Visible);
  EXPECT_FALSE(Drives());
  Run(0.5f);
  EXPECT_FALSE(me.HasComponentOf<DialogOpenMarker>());
  EXPECT_TRUE(Drives());
  EXPECT_TRUE(Looks());
}

TEST_F(ConfirmDialogTest, DialogWarnsOnlyAboutLeavingARatedRunningBattle) {
  const auto ask = [&] {
    // The comma sends the question before the texts are read. The dialog is never closed between
    // calls, so each question has to refresh the texts of an open dialog.
    return Send<LeaveQuestionEvent>(me), Dialog().TitleText->Content() + " " + Dialog().HintText->Content();
  };
  EXPECT_EQ(ask(), "hudLeaveTitle hudLeaveHint");
  battle.AddComponentOf<LeavingCountsMarker>();
  EXPECT_EQ(ask(), "hudLeaveTitleDeserter hudLeaveHintPenalty");
  EXPECT_TRUE(Dialog().ExtraText->IsActive());
  // With the only enemy out, the deserter title and the extra text go, but the penalty hint stays.
  enemy.AddComponentOf<ParticipantOutMarker>();
  EXPECT_EQ(ask(), "hudLeaveTitle hudLeaveHintPenalty");
  EXPECT_FALSE(Dialog().ExtraText->IsActive());
  me.AddComponentOf<LateJoinerMarker>();
  EXPECT_EQ(ask(), "hudLeaveTitle hudLeaveHint");
  me.AddComponentOf<SpecialCaseMarker>();
  EXPECT_EQ(ask(), "hudLeaveTitle hudLeaveHintSpecial");
}

TEST_F(ConfirmDialogTest, OnlyPlayersWithoutASideAreSpectators) {
  battle.AddComponentOf<LeavingCountsMarker>();
  for (auto& own : IEngine::NodesOfType<NodeWith<DriveInputComponent>>()) World().DeleteEntity(*own.Entity);
  const auto ask = [&] {
    Tap(KeyCode::Escape);
    // The information is included only while it is active, so a hidden one shows up as a missing
    // prefix.
    const std::string texts =
        (Dialog().InfoText->IsActive() ? Dialog().InfoText->Content() + " " : "") + Dialog().HintText->Content();
    Tap(KeyCode::Escape);
    Run(0.5f);
    return texts;
  };
  EXPECT_EQ(ask(), "hudLeaveInfo hudLeaveHintPenalty") << "the vehicle is lost";
  me.RemoveComponentOf<TeamGroupComponent>();
  EXPECT_EQ(ask(), "hudLeaveHintSpectator");
  me.JoinGroup<TeamGroupComponent>(1);
  me.AddComponentOf<SpecialCaseMarker>();
  EXPECT_EQ(ask(), "hudLeaveHintSpecial") << "the information stays hidden, as in the previous dialog";
}

TEST_F(ConfirmDialogTest, StatusShowsLeavingUntilTheServerAnswers) {
  Tap(KeyCode::Escape);
  Run(0.5f);
  Dialog().ConfirmButton->OnClick.Invoke();
  EXPECT_EQ(Widget<HudStatusLabel>().CurrentText, "hudLeaving");
}

TEST_F(ConfirmDialogTest, MenuRequestWithoutAMenuOpensTheLeaveDialog) {
  EventDispatch::ScheduleNew<MenuEntityRequest>();
  EXPECT_TRUE(Dialog().IsActiveAndEnabled());
}

}  // namespace
}  // namespace game
