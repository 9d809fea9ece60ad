/*
 * Checks that the player's own side has the friendly colour in the scores, the names and the
 * outcome, whichever number the side has.
 */
#include "battle/hud/score/side_colours.h"

#include <gtest/gtest.h>

#include "battle/hud/battle_status.h"
#include "battle/hud/hud_test.h"
#include "battle/hud/messages/name_format.h"
#include "battle/hud/score/outcome_banner.h"

namespace game {
namespace {

using SideColoursTest = HudTest;

TEST_F(SideColoursTest, PlayersOwnSideIsAlwaysBlue) {
  const auto colourOf = [](const Ref<Text>& score) {
    return score->GetTransform()->Parent()->GetComponentInChildren<SideColour>()->GetComponent<Image>()->Color();
  };
  // Side 2 comes first and side 1 follows on the same display, so the widgets must also swap back
  // when another local player appears.
  for (std::uint8_t own : {2, 1}) {
    IEntity& person = Player("Me", own);
    person.AddComponentOf<LocalPlayerComponent>();
    const auto& scores = Widget<HudTeamValues>();
    const auto& names = Widget<TeamColourSet>();
    const auto& outcome = Widget<OutcomeBanner>();
    EXPECT_EQ(colourOf(own == 1 ? scores.First : scores.Second), UiSurface::Friend);
    EXPECT_EQ(colourOf(own == 1 ? scores.Second : scores.First), UiSurface::Foe);
    EXPECT_EQ(HudNameFormat::TeamColour(own, names), UiSurface::Friend);
    // The key for side 1 belongs to the blue side, so a player of side 2 needs it as the second
    // result.
    EXPECT_EQ((own == 1 ? outcome.ResultKey1 : outcome.ResultKey2).Key, "hudOutcomeSide1") << "blue wins";
    World().DeleteEntity(person);
  }
}

}  // namespace
}  // namespace game
