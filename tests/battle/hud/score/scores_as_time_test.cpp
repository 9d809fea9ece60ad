/*
 * Checks that scores are shown as times in a survival battle without teams: 65 and 130 become 1:05
 * and 2:10. Views that make no sense for times are hidden.
 */
#include "battle/hud/score/scores_as_time.h"

#include <gtest/gtest.h>

#include "battle/hud/battle_panels.h"
#include "battle/hud/gauges/ratio_text.h"
#include "battle/hud/score/participant_standing.h"
#include "battle/world/battle_progress.h"
#include "model/battle/mode_rules.h"
#include "ui/numbers/formatted_value_label.h"

namespace game {
namespace {

using ScoresAsTimeTest = BattlePanels;

TEST_F(ScoresAsTimeTest, ScoresAreShownAsTimesIfPlayersCollectTime) {
  // The map is left before the markers change and entered afterwards, so that the display is built
  // for the new mode.
  World().DeleteEntity(*Map);
  Frame();
  battle.RemoveComponentOf<TeamBattleMarker>();
  battle.AddComponentOf<FreeForAllMarker>();
  battle.AddComponentOf<SurvivalModeMarker>();
  EnterMap();
  Frame();
  RatioText& ratio = Widget<RatioText>();
  ratio.SetLeft(65);
  ratio.SetRight(130);
  EXPECT_EQ(ratio.SecondText->Content(), "1:05/2:10");
  Widget<FormattedValueLabel>().SetValue(61);
  EXPECT_EQ(Widget<FormattedValueLabel>().Label->Content(), "1:01");
  EXPECT_FALSE(Widget<RemainderView>().GetGameObject()->ActiveSelf());
  EXPECT_FALSE(Widget<StatusView>().PlaceCaption->ActiveSelf()) << "the number counts the remaining players";
}

}  // namespace
}  // namespace game
