#include <gtest/gtest.h>

#include "menus/competitions/participant_panels.h"
#include "menus/competitions/score_rows.h"
#include "menus/navigation/navigation_world.h"
#include "menus/players/copy_popup.h"
#include "menus/players/player_actions_popup.h"
#include "menus/rewards/progress_badge.h"
#include "platform/machine/cursor.h"
#include "ui/building/ui_tree.h"
#include "ui/tooltips/tooltip_prefab.h"

namespace game {
namespace {

struct Standing : testing::Test, NavigationWorld {
  Standing() : NavigationWorld({"MemberPanelSystem", "PanelStateSystem", "ProgressBadgeSystem", "ScoreRowsSystem"}) {}
};

TEST_F(Standing, ThePanelFollowsACompetitionThatComesAfterIt) {
  Make({600, 600}, &MemberPanel::Build);
  EXPECT_TRUE(Shown("Waiting"));
  const EntityId side = With(Of<ParticipantInfoComponent>("", "", "Red")).Id();
  IEntity& competition = With(Of<OwnParticipantLink>(side), Of<MembershipComponent>(MembershipComponent::Member));
  EXPECT_EQ(TextOf("Member/Name"), "Red");
  EXPECT_TRUE(Shown("NoPrizes"));

  IEntity& silver = With(Of<CompetitionPrizeComponent>(2, "Silver"));
  With(Of<CompetitionPrizeComponent>(1, "Gold"));
  Send(Of<ContributionEvent>(40), competition);
  Frames(2);
  EXPECT_THAT(Texts("PrizeRow/Title"), ElementsAre("Gold", "Silver"));
  EXPECT_EQ(TextOf("Member/Contribution"), "40");
  Engine().DeleteEntity(silver);
  Frames(2);
  EXPECT_THAT(Texts("PrizeRow/Title"), ElementsAre("Gold"));

  Engine().DeleteEntity(competition);
  EXPECT_TRUE(Shown("Waiting"));
}

TEST_F(Standing, ANewCompetitionListsItsOwnSides) {
  Make({600, 600}, &RankedRowList::Build);
  const EntityId red = With(Of<ParticipantInfoComponent>("", "", "Red")).Id(),
                 blue = With(Of<ParticipantInfoComponent>("", "", "Blue")).Id();
  using Scores = OrderedMap<EntityId, std::int64_t>;
  constexpr EntityId onHisWay = 123456;
  IEntity& first = With(Of<ScoresComponent>(9, Scores{{red, 4}, {blue, 5}, {onHisWay, 0}}));
  EXPECT_THAT(Texts("RankedRow/Name"), ElementsAre("Blue", "Red"));
  Engine().DeleteEntity(first);
  With(Of<ScoresComponent>(1, Scores{{blue, 1}}));
  EXPECT_THAT(Texts("RankedRow/Name"), ElementsAre("Blue"));
}

TEST_F(Standing, ABadgeShowsTheSeriesOrThePause) {
  SetText("seriesLevel", "{0} won"), SetText("seriesPause", "wait {0}"), SetText("seriesBattles", "{0} battles");
  SetText("seriesRunning", "running"), SetText("seriesComplete", "complete"), SetText("seriesBroken", "broken");
  SetText("seriesBonus", "{0}");
  const std::pair<SeriesComponent, std::vector<std::string>> cases[] = {
      {Of<SeriesComponent>(3, 4, 1.25f), {"III", "3 won", "running", "<color=#66FF66>25%</color>"}},
      {Of<SeriesComponent>(4, 4), {"4 won", "complete"}},
      {Of<SeriesComponent>(3, 4, 1.25f, 5), {"wait 5 battles", "broken"}},
      {Of<SeriesComponent>(0, 4), {}}};
  for (const auto& [series, texts] : cases) {
    User.RemoveComponentIfPresent<SeriesComponent>();
    Give(User, series);
    auto holder = Make({400, 400}, [](GameObject& object) {
      Ui::Child(object, "Badge", &ProgressBadgeView::Build);
      Ui::OwnEntity(object);
      return object.GetTransform();
    });
    EXPECT_EQ(TextsIn(holder), texts);
  }
}

TEST_F(Standing, ATextIsCopiedUpToOrFromItsFirstColon) {
  BuildTooltip(*Ui::Child(*Canvas, "Tooltip"));
  auto popup = Ui::Add<CopyPopup>(*Ui::Hidden(*Canvas, "Holder"), "Copy");
  popup->FloatingTextPrefab = PointerPopup::FadingTextPrefab();
  for (auto [text, head, tail] : {std::tuple{"a:b:c", "a", "b:c"}, {":b", ":b", "b"}, {"ab", "ab", "ab"}}) {
    popup->SetData(std::string(text));
    popup->CopyHead();
    EXPECT_EQ(*Clipboard::Text, head);
    popup->CopyTail();
    EXPECT_EQ(*Clipboard::Text, tail);
  }
}

}  // namespace
}  // namespace game
