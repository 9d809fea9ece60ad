/*
 * Builds the details screen from a set of result tables and checks its header, rings, captions,
 * league section, coins and badge. The fixture fills the tables with one ordinary battle; a test
 * changes some fields and calls Show, which copies them into a new ResultComponent and builds a
 * new screen. A later change to the tables therefore needs another Show or a new component. Rings
 * and counters are animated, so their final values are read after Run.
 */
#include "menus/results/battle_earnings.h"

#include "content/pictures/sprite_by_key_image.h"
#include "menus/results/value_delta_panel.h"
#include "menus/rewards/item_reward_panel.h"
#include "menus/upgrades/module_world.h"
#include "model/items/entity_looks.h"
#include "platform/animation/animator.h"
#include "services/config/language_setting.h"
#include "ui/animation/screen_badge.h"
#include "ui/gauges/radial_progress_view.h"
#include "ui/tooltips/tooltip.h"

using namespace game;
using namespace test;
using testing::ElementsAre;

namespace {

using testing::FloatNear;
using testing::Pointwise;

class BattleEarnings : public ModuleTest {
 protected:
  BattleEarnings() : ModuleTest({"ItemDetailsSystem", "DetailsKindLabelSystem", "RewardBadgeSystem"}) {
    LanguageSetting::Set("en");
    user.AddComponentOf<LevelComponent>().Level = 2;
    // Level 2 runs from 200 to 500 points, and level 3 is the last one.
    user.AddComponentOf<LevelTableComponent>().Thresholds = {0, 200, 500};
    IEntity& map = Entity("Map");
    map.AddComponentOf<NameTextComponent>().Text = "Dunes";
    result.MapId = map.Id();
    // The user's record is the second in the list, which is where the header gets place 2.
    result.ListC = {
        {.RecordId = 77},
        {.RecordId = user.Id(), .Priority = 100, .ItemIdC = hull->Market().Id(), .ItemIdD = gun->Market().Id()}};
    // The points are those after the battle: 250 with 150 gained means 100 before, which was still
    // level 1. The container went from 30 to 130 points, and with a limit of 60 that makes two
    // full containers and 10 points left.
    result.Personal = {.Outcome = 1,
                       .Points = 250,
                       .GainedPoints = 150,
                       .ContainerId = plate->Market().Id(),
                       .ContainerPoints = 10,
                       .GainedContainerPoints = 100,
                       .ContainerLimit = 60};
    IEntity& league = Entity("League");
    league.AddComponentOf<FinalStepMarker>();
    league.AddComponentOf<IconKeyComponent>();
    // Both steps are the same league, so by default no change of league is shown.
    result.Personal.League.StepId = result.Personal.League.PreviousStepId = league.Id();
  }

  Ref<ItemDetailsScreen> Show() {
    // The old screen has to go at once, so that lookups by path cannot find its parts beside those
    // of the new one.
    if (screen) Object::DestroyImmediate(screen->GetGameObject());
    // The component is replaced as a whole, so the systems see a new result arrive.
    user.RemoveComponentIfPresent<ResultComponent>();
    user.AddComponentOf<ResultComponent>([&](auto& added) { added.Tables = result; });
    return screen = Make(&ItemDetailsScreen::Build);
  }
  static std::vector<float> Fills(const Ref<RadialProgressView>& ring) {
    return {ring->Fill1->FillAmount(), ring->Fill2->FillAmount(), ring->Fill3->FillAmount()};
  }

  IdLookupTables result;
  Ref<ItemDetailsScreen> screen;
};

TEST_F(BattleEarnings, KindOfBattleDecidesStatusOfScreen) {
  struct Case {
    int Type, KindCode;
    bool Done;
    int Status;
  };
  // A finished flag outranks the type, code 10 gives type 1 another status, and the unknown type 7
  // falls back to 0.
  for (Case c : {Case{0, 0, false, 4},
                 {1, 0, false, 1},
                 {1, 10, false, 2},
                 {2, 0, false, 3},
                 {7, 0, false, 0},
                 {1, 0, true, 5}}) {
    result.Type = c.Type, result.KindCode = c.KindCode, result.Done = c.Done;
    EXPECT_EQ(Show()->Status, c.Status);
    EXPECT_EQ(screen->SectionView->GetGameObject()->ActiveInHierarchy(), c.Status == 1);
  }
  result.Done = false;
  const auto standIn =
      Make([](GameObject& object) { return Ui::OwnEntity(object), object.AddComponent<DetailsStandIn>(); });
  EXPECT_EQ(Show()->Status, 6);
  EXPECT_FALSE(IsActive(standIn));
  EXPECT_THROW(screen->SetStatus(9), KeyNotFoundError);
}

TEST_F(BattleEarnings, HeaderShowsPlaceOrOutcome) {
  result.Mode = BattleModeKind::LastStanding;
  EXPECT_EQ(Show()->HeaderText->Content(), "Place 2");
  result.Mode = BattleModeKind::Teams;
  EXPECT_EQ(Show()->HeaderText->Content(), "Defeat");
  EXPECT_EQ(screen->HeaderSubText->Content(), "Casual · Teams · Dunes");
  EXPECT_TRUE(Shows("Battle/Sides") && !Shows("Battle/Alone"));
  result.Mode = BattleModeKind::Teams;
  // An outcome without a text must leave the header empty and not keep the earlier word.
  result.Personal.Outcome = 7;
  EXPECT_EQ(Show()->HeaderText->Content(), "") << "the outcome 7 is unknown";
}

TEST_F(BattleEarnings, LevelIconChangesWhenRingIsFull) {
  Show();
  // The user scored 100 in the battle and gained 150, so the bonus is 50, or half of the score.
  EXPECT_EQ(screen->LevelOverflowText->Content(),
            "Experience <color=#7ED957>+150</color><color=#F2A93B> (+50%)</color>");
  EXPECT_EQ(screen->LevelNamesLabel->Text, "Level 2, 250 points to Level 3");
  EXPECT_EQ(screen->LevelIcon->Key, "level1");
  EXPECT_THAT(Fills(screen->LevelRing), testing::Each(0));
  Run(3);
  EXPECT_EQ(screen->LevelIcon->Key, "level2");
  // The fills are shares of the 500 points that level 3 needs. The total is 250 / 500 = 0.5, of
  // which the bonus takes 50 / 500 = 0.1. The first part is empty because the points before the
  // battle belong to the level below.
  EXPECT_THAT(Fills(screen->LevelRing), Pointwise(FloatNear(1e-5f), {0.0f, 0.4f, 0.1f}));

  result.Personal.Points = 400;
  Show();
  Run(3);
  // Now the battle starts at 250 points within the same level: 250 / 500 = 0.5 from before, 100 /
  // 500 = 0.2 for the score and 0.1 for the bonus.
  EXPECT_THAT(Fills(screen->LevelRing), Pointwise(FloatNear(1e-5f), {0.5f, 0.2f, 0.1f}));
  user.GetComponentOf<LevelComponent>().Level = 3;
  result.Personal.GainedPoints = 350;  // the user was in the level below before the battle
  EXPECT_EQ(Show()->PointsLabel->Text, "400");
  Run(3);
  EXPECT_THAT(Fills(screen->LevelRing), ElementsAre(1, 0, 0)) << "there is no next level";
  EXPECT_EQ(screen->LevelIcon->Key, "level3");

  result.KindCode = 4;
  EXPECT_EQ(Show()->LevelOverflowText->Content(), "Experience <color=#7ED957>+350</color>")
      << "in this mode, the score is a time";
}

TEST_F(BattleEarnings, OpenButtonOpensAllWonContainers) {
  // Three are owned but just two were won: the caption counts the won ones, while the button opens
  // the whole stock.
  plate->Owned().AddComponentOf<OwnedQuantityComponent>().Quantity = 3;
  EXPECT_EQ(Show()->SecondCaptionText->Content(), "+2 crates");
  ClickOn("Container/Open");
  EXPECT_THAT(Requests(), ElementsAre("UnitRecord, own Plate, 3"));
  // The button disappears after the click, so the request cannot be sent twice.
  EXPECT_FALSE(Shows("Container/Open"));
  // With a limit of zero no container can be counted, and the caption must stay empty with no
  // division by it.
  result.Personal.ContainerLimit = 0;
  EXPECT_EQ(Show()->SecondCaptionText->Content(), "");
}

TEST_F(BattleEarnings, LateResultFillsScreen) {
  // Here the screen exists before the result, the reverse of Show, so it must fill itself when the
  // component arrives.
  screen = Make(&ItemDetailsScreen::Build);
  user.AddComponentOf<ResultComponent>([&](auto& added) { added.Tables = result; });
  EXPECT_EQ(screen->HeaderText->Content(), "Place 2");
  EXPECT_EQ(TextOf("Battle/Text"), "Free for all, Dunes");
}

TEST_F(BattleEarnings, FormerLeagueIsShownOnlyAfterAChangeOfLeague) {
  result.Type = 1;  // rated
  LeagueResult& league = result.Personal.League;
  IEntity& former = Entity("Former league");
  former.AddComponentOf<IconKeyComponent>();
  league.PreviousStepId = former.Id();
  Show();
  EXPECT_TRUE(screen->SectionView->CompareEntity);
  league.PreviousStepId = league.StepId;
  // Without Show the old screen stays, so a league left over from the first result would be
  // noticed below.
  user.RemoveComponentOf<ResultComponent>();
  user.AddComponentOf<ResultComponent>([&](auto& added) { added.Tables = result; });  // in the same menu
  EXPECT_FALSE(screen->SectionView->CompareEntity);
}

TEST_F(BattleEarnings, CoinsCountUpWhenServerPays) {
  Show();
  EXPECT_FALSE(Shows("Coins/Paid"));
  // The payment arrives separately from the result, and the coins stay hidden until it does.
  user.AddComponentOf<BattlePayComponent>([](auto& pay) { pay.Coins = 240; });
  Run(0.5f);
  // The first character is a sign in front of the number.
  const auto counted = [&] { return ParseInt32(TextOf("Count/Number").substr(1)); };
  // After half a second the counter must be on its way, neither still near zero nor already at
  // 240.
  EXPECT_GT(counted(), 50);
  EXPECT_LT(counted(), 200);
  Run(1);
  EXPECT_EQ(counted(), 240);
}

TEST_F(BattleEarnings, HighestLeagueIsKnownOnlyWithResult) {
  FinalStepQuery query;
  user.ScheduleEvent(query);
  EXPECT_FALSE(query.Flag);
  Show();
  user.ScheduleEvent(query);
  EXPECT_TRUE(query.Flag);
  // The map has no FinalStepMarker. The query object is reused and still holds true, so the answer
  // must overwrite the flag, not just set it.
  result.Personal.League.StepId = result.MapId;
  Show();
  user.ScheduleEvent(query);
  EXPECT_FALSE(query.Flag);
}

TEST_F(BattleEarnings, ExtremeNumbersDoNotProlongAnimation) {
  // The gain less the remaining points is 2147483647 + 2147483648 = 4294967295, and a limit of 1
  // makes that the number of containers. It does not fit into a signed 32-bit integer.
  result.Personal.GainedContainerPoints = INT32_MAX;
  result.Personal.ContainerPoints = INT32_MIN;
  result.Personal.ContainerLimit = 1;
  result.MapId = result.Personal.League.StepId = 404;
  // Far beyond the three thresholds, so a lookup by level has to stay within the table.
  user.GetComponentOf<LevelComponent>().Level = 50;
  Show();
  EXPECT_THAT(screen->SecondCaptionText->Content(), testing::HasSubstr("+4294967295"));
  bool isOver = false;
  screen->SecondRing->OnComplete = [&] { isOver = true; };
  // The ring has billions of rounds to show, yet the animation must end within 15 seconds.
  Run(15);
  EXPECT_TRUE(isOver);
}

TEST_F(BattleEarnings, BadgeCountsWaitingRewards) {
  const auto badge = Show()->GetComponent<ScreenBadge>();
  // The reward appears after the screen is built, so the count and the animator flag must follow
  // the component as it comes and goes.
  IEntity& reward = Entity("Reward");
  reward.AddComponentOf<RewardItemComponent>();
  EXPECT_EQ(badge->BadgeCount, 1);
  EXPECT_TRUE(screen->GetComponent<Animator>()->GetBool(ScreenBadge::BadgeFlag));
  reward.RemoveComponentOf<RewardItemComponent>();
  EXPECT_EQ(badge->BadgeCount, 0);
  EXPECT_FALSE(screen->GetComponent<Animator>()->GetBool(ScreenBadge::BadgeFlag));
}

TEST_F(BattleEarnings, SpectatorSeesThatBattleIsOver) {
  result.Closed = true;
  // A spectator has no record of their own, so the header must work without one.
  result.ListC.clear();
  EXPECT_EQ(Show()->HeaderText->Content(), "The battle is over");
}

}  // namespace
