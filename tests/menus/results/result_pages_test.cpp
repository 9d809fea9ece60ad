/*
 * Checks which record becomes the best player, how scores are written, and in which order the
 * pages of a battle result appear. The page tests add a ResultComponent, build the card and let
 * time pass: the best player comes first, then the earnings in four stages, then the tabs and
 * buttons. Removing the component ends the result and may change the menu's state. A popup, a
 * result without earnings or a spectator changes this course.
 */
#include "menus/results/result_pages.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "framework/entity.h"
#include "framework/node.h"
#include "menus/navigation/navigation_world.h"
#include "menus/play/play_panel.h"
#include "menus/results/battle_earnings.h"
#include "menus/results/best_player_card.h"
#include "menus/results/result_tables.h"
#include "menus/results/reveal_panels.h"
#include "model/user/battle_statistics.h"
#include "platform/animation/animator.h"
#include "services/config/language_setting.h"
#include "ui/animation/clips.h"
#include "ui/building/ui_tree.h"
#include "ui/menu/screen_state.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/popups/popup_events.h"

namespace game {
namespace {

// Records of the first list get id 10, of the second 20 and of the shared one 30, so the id of a
// chosen record tells which list it came from.
IdLookupTables Scores(std::vector<int> first, std::vector<int> second, std::vector<int> all) {
  IdLookupTables tables;
  EntityId id = 0;
  for (auto [list, scores] : {std::pair{&tables.ListA, &first}, {&tables.ListB, &second}, {&tables.ListC, &all}}) {
    id += 10;
    for (int score : *scores) {
      list->emplace_back().RecordId = id;
      list->back().Priority = score;
    }
  }
  return tables;
}

TEST(BestPlayer, SharedListTakesPrecedenceAndSecondSideWinsTies) {
  // The shared list wins with a score of 1 against 9. Otherwise the higher score wins, a tie goes
  // to the second side, and a score of 0 is still better than an empty list.
  const std::pair<IdLookupTables, EntityId> cases[] = {{Scores({9}, {9}, {1}), 30},
                                                       {Scores({5}, {5}, {}), 20},
                                                       {Scores({6}, {5}, {}), 10},
                                                       {Scores({}, {0}, {}), 20},
                                                       {Scores({0}, {}, {}), 10}};
  for (const auto& [tables, id] : cases) EXPECT_EQ(FeaturedCard::ChooseRecord(tables)->RecordId, id);
  EXPECT_EQ(FeaturedCard::ChooseRecord({}), nullptr);
}

TEST(ModeColumnSet, ScoresAreNumbersOrTimes) {
  LanguageSetting::Set(LanguageSetting::English);
  const ResultRecord record{.Priority = 1250, .Kills = 3, .Deaths = 2};
  const auto columns = [&](auto set) { return set.Title(record) + ", " + set.Value(record); };
  // The same 1250 is a number with a separator here and a time below: 20 minutes of 60 seconds and
  // 50 more.
  EXPECT_EQ(columns(ModeColumnSet::Scores), "3 / 2, 1,250");
  EXPECT_EQ(columns(ModeColumnSet::Times), "3, 20:50");
}

struct ResultPages : testing::Test, NavigationWorld {
  ResultPages() : NavigationWorld({"FeaturedCardSystem", "MenuNavigationSystem"}) {}

  // The default of ten battles makes an experienced player; a test passes a small number for a new
  // one.
  void Show(bool earnsNothing, bool hasWatched, int battles = 10) {
    User.AddComponentOf<NamedStatisticsComponent>().Values = {{"battles", battles}};
    User.AddComponentOf<ResultComponent>([&](auto& result) {
      result.Tables.Done = earnsNothing;
      result.Tables.Closed = hasWatched;
    });
    card = Make({1600, 900}, [](GameObject& object) {
      // The earnings screen is built first because the card takes it as an argument.
      Ref<GameObject> earnings = Ui::Child(object, "Details", &ItemDetailsScreen::Build);
      auto made = FeaturedCard::Build(object, *earnings);
      for (auto& image : object.GetComponentsInChildren<CardImage>(true))
        image->Kind = CardImage::Latest;  // this test has no items to draw
      return made;
    });
  }
  // Lists the visible parts by name in the fixed order of the paths, with a space after each name,
  // which is why the expected texts end in a space.
  std::string Parts() const {
    std::string parts;
    for (const char* path :
         {"Widget/BestPlayer", "Widget/Earnings", "Widget/Table", "Tabs/Row", "Again", "Leave", "ToRoom"}) {
      if (Shown(path)) parts += Shown(path)->Name() + " ";
    }
    return parts;
  }
  int StagesShown() const {
    // Hidden children are included, so the stages can be counted on any page.
    const auto& stages = card->GetComponentInChildren<FourStageRevealPanel>(true)->Stages;
    return static_cast<int>(std::ranges::count_if(stages, [](auto& stage) { return stage->GetBool(ShownFlag); }));
  }
  Ref<StateCardWidget> card;
};

TEST_F(ResultPages, EarningsFollowBestPlayer) {
  Show(false, false);
  EXPECT_EQ(Menu->State(), ScreenState::BattleResult);
  Pass(3);
  EXPECT_EQ(Parts(), "BestPlayer Row ");
  // The best player gives way after about four seconds, and the tab row stays hidden until the
  // four stages have been shown.
  Pass(1.1f);
  EXPECT_EQ(Parts(), "Earnings ");
  for (auto [seconds, stages] : {std::pair{0.2f, 1}, {0.25f, 2}, {0.5f, 3}, {0.5f, 4}}) {
    Pass(seconds);
    EXPECT_EQ(StagesShown(), stages);
  }
  Frames(2);
  EXPECT_EQ(Parts(), "Earnings Row Again Leave ");
  Push("Row/Table");
  EXPECT_EQ(Parts(), "Table Row Again Leave ");
  // The second round presses the tab that is already open. Once the player has chosen this page,
  // it must not give way to the earnings again.
  for (int click = 0; click < 2; ++click) {
    Push("Row/BestPlayer");
    Pass(3);
    EXPECT_EQ(Parts(), "BestPlayer Row Again Leave ");
  }
}

TEST_F(ResultPages, PopupPausesEarningsUntilItCloses) {
  Show(false, false, 4);
  IEntity& popup = With(PopupOpenMarker());
  // Ten seconds would be enough for the four stages, but the popup holds them at two. The third
  // then appears as soon as it closes, with no time passing.
  Pass(10);
  EXPECT_EQ(StagesShown(), 2);
  popup.RemoveComponentOf<PopupOpenMarker>();
  EXPECT_EQ(StagesShown(), 3);
  Pass(1);
  EXPECT_EQ(Parts(), "Earnings Leave ");  // new players get no other buttons
}

TEST_F(ResultPages, BattleWithoutEarningsShowsTableAndRoomButton) {
  // Without earnings the table opens straight away, and the way out leads to the room.
  Show(true, false);
  Pass(5);
  EXPECT_EQ(Parts(), "Table ToRoom ");
}

TEST_F(ResultPages, ResultOfSpectatorClosesAutomatically) {
  User.AddComponentOf<ResultTimeoutMarker>();
  Show(false, true);
  // The timeout lies between 19 and 21 seconds, so the event must be missing here and present two
  // seconds later.
  Pass(19);
  EXPECT_EQ(Parts(), "Table Leave ");
  EXPECT_EQ(Count("ResultClosedEvent"), 0);
  Pass(2);
  EXPECT_EQ(Count("ResultClosedEvent"), 1);
  User.RemoveComponentOf<ResultComponent>();
  EXPECT_EQ(Menu->State(), ScreenState::Home);

  User.AddComponentOf<ResultComponent>([](auto& result) { result.Tables.Closed = true; });
  // The two results last 15 and 10 seconds: together longer than the timeout, singly too short. A
  // timer carried over from the first would close the second.
  Pass(15);
  User.RemoveComponentOf<ResultComponent>();
  User.AddComponentOf<ResultComponent>();
  Pass(10);
  EXPECT_EQ(Count("ResultClosedEvent"), 1) << "the timeout ends with its result";
}

TEST_F(ResultPages, BestPlayerStaysOpenAfterPlayerReturns) {
  Show(false, false);
  Pass(3);
  // Leaving the page and coming back counts as a choice, so the best player must stay open.
  Push("Row/Earnings");
  Push("Row/BestPlayer");
  Pass(3);
  // The first 15 characters are exactly these two names with their spaces; buttons that may follow
  // are ignored.
  EXPECT_EQ(Parts().substr(0, 15), "BestPlayer Row ");
}

TEST_F(ResultPages, NextResultStartsWithBestPlayer) {
  Show(false, false);
  // Six seconds take the first result on to its earnings, so the next one has to start the
  // sequence again.
  Pass(6);
  User.RemoveComponentOf<ResultComponent>();
  User.AddComponentOf<ResultComponent>();
  Pass(3);
  EXPECT_EQ(Parts(), "BestPlayer Row ");
}

TEST_F(ResultPages, PlayerReturnsToPartyAfterResult) {
  // In a party, leaving the result leads to the other players instead of the home screen.
  With(PartyMarker());
  Show(true, true);
  Push("Leave");
  EXPECT_EQ(Menu->State(), ScreenState::OtherPlayers);
  EXPECT_EQ(Count("ResultClosedEvent"), 1);
}

TEST_F(ResultPages, ScreenStaysOpenIfPlayerLeftResultEarlier) {
  Show(true, true);
  Push("Leave");
  EXPECT_EQ(Menu->State(), ScreenState::Home);
  // The player has already moved on when the result is removed, so the removal must not take them
  // back to the home screen.
  Menu->GoToState(ScreenState::Store, true);
  User.RemoveComponentOf<ResultComponent>();
  EXPECT_EQ(Menu->State(), ScreenState::Store);

  User.AddComponentOf<ResultComponent>();
  Menu->GoToState(ScreenState::Store, true);
  User.RemoveComponentOf<ResultComponent>();
  EXPECT_EQ(Menu->State(), ScreenState::Store) << "the player left the result without closing it";
}

}  // namespace
}  // namespace game
