/*
 * Checks what happens on the screen when a battle gets its outcome: an open leave dialog closes,
 * the banner names the result and the battle panel fades out. The fixture listens to all engine
 * events and counts the confirmed dialogs, which tells leaving apart from a dialog that merely
 * closes.
 */
#include "battle/hud/score/battle_outcome.h"

#include <gtest/gtest.h>

#include "battle/hud/battle_panels.h"
#include "battle/hud/hud_panel.h"
#include "battle/hud/score/outcome_banner.h"
#include "battle/world/battle_progress.h"
#include "platform/ui/canvas_group.h"

namespace game {
namespace {

class BattleOutcomeTest : public BattlePanels, private IEventListener {
 protected:
  BattleOutcomeTest() { Injected<IEngineService>()->AddEventListener(*this); }
  int departures = 0;

 private:
  void OnEvent(EcsEvent& event, std::span<IEntity* const>) override {
    departures += &ClassOf(event) == &ClassOf<DialogConfirmedEvent>();
  }
};

TEST_F(BattleOutcomeTest, ResultReplacesThePanel) {
  // Replaces the whole record instead of changing it, so the banner is told of a newly added
  // component, and returns the text it shows right after that.
  const auto end = [&](std::uint8_t state, std::uint8_t kind) {
    battle.RemoveComponentIfPresent<OutcomeRecord>();
    battle.AddComponentOf<OutcomeRecord>(
        [&](auto& outcome) { outcome.State = state, outcome.Detail.emplace().Kind = kind; });
    return Widget<OutcomeBanner>().Label->Content();
  };
  Tap(KeyCode::Escape);
  Run(0.5f);
  EXPECT_TRUE(Dialog().IsActiveAndEnabled());
  battle.AddComponentOf<OutcomeRecord>();
  EXPECT_EQ(Widget<OutcomeBanner>().Label->Content(), "") << "there is no result to tell";
  Run(0.5f);
  EXPECT_FALSE(Dialog().IsActiveAndEnabled()) << "there is nothing left to leave";
  EXPECT_EQ(departures, 0);
  // With the outcome known, Escape counts as a confirmed departure at once, without opening the
  // dialog.
  Tap(KeyCode::Escape);
  EXPECT_FALSE(Dialog().IsActiveAndEnabled()) << "and nothing to ask";
  EXPECT_EQ(departures, 1);
  EXPECT_EQ(end(1, 0), "hudOutcomeDraw");
  EXPECT_EQ(end(1, 7), "hudOutcomeSide1");
  EXPECT_EQ(end(1, 2), "hudOutcomeSide2");
  // The kind is the same as in the line before, but with state 0 it must not name a side.
  EXPECT_EQ(end(0, 2), "hudOutcomeNoWinner");
  enemy.AddComponentOf<OutcomeWinnerMarker>();
  EXPECT_EQ(end(4, 2), "hudOutcomeWinner");
  Run(1);
  EXPECT_EQ(Widget<OutcomeBanner>().GetComponent<CanvasGroup>()->Alpha, 1);
  EXPECT_EQ(Widget<BattleHudPanel>().GetComponent<CanvasGroup>()->Alpha, 0);
}

}  // namespace
}  // namespace game
