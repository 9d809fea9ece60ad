/*
 * Checks the standing of a participant, shown as two ratios, and the notice of a waiting battle.
 * The numbers come from components of the players and the battle, so the tests change these and
 * read the texts. The last test also rebuilds the display, because the notice must be right both
 * on entering and on later changes.
 */
#include "battle/hud/score/participant_standing.h"

#include <gtest/gtest.h>

#include "battle/hud/battle_panels.h"
#include "battle/hud/gauges/ratio_text.h"
#include "model/battle/player.h"

namespace game {
namespace {

using ParticipantStandingTest = BattlePanels;

TEST_F(ParticipantStandingTest, StandingCountsTheRemainingParticipants) {
  for (auto [player, score] : {std::pair(&me, 3), std::pair(&enemy, 4)}) {
    player->AddComponentOf<ParticipantCountComponent>([&](auto& count) { count.Present = 2, count.Score = score; });
  }
  const RatioText& ratio = Widget<RatioText>();
  // The second ratio is the own score against the sum of the scores, 3 of 3 + 4, as long as the
  // battle has no score limit.
  EXPECT_EQ(ratio.FirstText->Content() + " " + ratio.SecondText->Content(), "2/2 3/7");
  battle.AddComponentOf<ScoreLimitComponent>().Score = 20;
  World().DeleteEntity(enemy);
  Frame();
  // The limit of 20 replaces the sum, and the deleted player is no longer counted. The 2 is still
  // the number from the component.
  EXPECT_EQ(ratio.FirstText->Content() + " " + ratio.SecondText->Content(), "2/1 3/20");
}

TEST_F(ParticipantStandingTest, SpectatorsSeeTheStandingOfTheLeader) {
  me.RemoveComponentOf<LocalPlayerComponent>();
  for (auto [player, place, score] : {std::tuple(&me, 2, 3), std::tuple(&enemy, 1, 4)}) {
    player->AddComponentOf<ParticipantCountComponent>([&](auto& count) { count.Present = place, count.Score = score; });
  }
  const RatioText& ratio = Widget<RatioText>();
  EXPECT_EQ(ratio.FirstText->Content() + " " + ratio.SecondText->Content(), "1/2 4/7");
}

TEST_F(ParticipantStandingTest, ChatHintIsVisibleWhileTheBattleWaits) {
  // Deletes the map and enters it again while the battle entity stays, so the new display has to
  // read the state that is already there.
  const auto isVisibleAfterEntering = [&] {
    World().DeleteEntity(*Map);
    Frame();
    EnterMap();
    Frame();
    return Widget<StatusNotice>().GetGameObject()->ActiveSelf();
  };
  EXPECT_FALSE(isVisibleAfterEntering()) << "the battle has started";
  battle.AddComponentOf<BattleWaitingComponent>();
  EXPECT_TRUE(isVisibleAfterEntering());
  battle.RemoveComponentOf<BattleWaitingComponent>();
  EXPECT_FALSE(Widget<StatusNotice>().GetGameObject()->ActiveSelf());
  battle.AddComponentOf<BattleWaitingComponent>();
  EXPECT_TRUE(Widget<StatusNotice>().GetGameObject()->ActiveSelf()) << "the component was added after the display";
}

}  // namespace
}  // namespace game
