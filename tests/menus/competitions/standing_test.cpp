/*
 * Feeds competition entities into the member panel, the ranked list and the owner panel, and
 * checks which parts they show. The member panel follows the latest competition and chooses its
 * parts by membership: waiting without one, an invitation, or the user's own side. Deleting a
 * competition takes it back to the earlier one or to waiting. Prize rows and layout are read after
 * a few frames, whereas the visibility checks follow the change directly.
 */
#include <gtest/gtest.h>

#include "menus/competitions/participant_panels.h"
#include "menus/competitions/score_rows.h"
#include "menus/navigation/navigation_world.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/text.h"
#include "ui/building/ui_tree.h"

namespace game {
namespace {

struct Standing : testing::Test, NavigationWorld {
  Standing() : NavigationWorld({"MemberPanelSystem", "PanelStateSystem", "ProgressBadgeSystem", "ScoreRowsSystem"}) {}
};

TEST_F(Standing, PanelShowsACompetitionThatArrivesLater) {
  Make({600, 600}, &MemberPanel::Build);
  EXPECT_TRUE(Shown("Waiting"));
  const EntityId side = With(Of<ParticipantInfoComponent>("", "", "Red")).Id();
  IEntity& competition = With(Of<OwnParticipantLink>(side), Of<MembershipComponent>(MembershipComponent::Member));
  EXPECT_EQ(TextOf("Member/Name"), "Red");
  EXPECT_TRUE(Shown("NoPrizes"));

  // Second place is added first, so the order Gold, Silver shows sorting by place.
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

TEST_F(Standing, EightSidesLeaveRoomForThePrizes) {
  Make({600, 560}, &MemberPanel::Build);
  OrderedMap<EntityId, std::int64_t> scores;
  // The scores 0 to 7 add up to 28, the total given to ScoresComponent below.
  for (int i = 0; i < 8; ++i) scores[With(Of<ParticipantInfoComponent>("", "", "Side")).Id()] = i;
  With(Of<OwnParticipantLink>(scores.begin()->first), Of<MembershipComponent>(MembershipComponent::Member),
       Of<ScoresComponent>(std::int64_t{28}, scores));
  With(Of<CompetitionPrizeComponent>(1, "Gold"));
  Frames(4);
  EXPECT_EQ(Texts("RankedRow/Name").size(), 8u);
  // Eight rows in a panel 560 high must still leave the prizes more than 80.
  EXPECT_GT(Shown("Running/Prizes")->GetComponent<RectTransform>()->Rect().Height, 80);
}

TEST_F(Standing, LatestOfTwoCompetitionsIsShown) {
  Make({600, 600}, &MemberPanel::Build);
  const EntityId red = With(Of<ParticipantInfoComponent>("", "", "Red")).Id();
  // A member without an OwnParticipantLink has no side yet, so the scores stay hidden until the
  // link is given.
  IEntity& first = With(Of<MembershipComponent>(MembershipComponent::Member));
  EXPECT_FALSE(Shown("Scores"));
  Give(first, Of<OwnParticipantLink>(red));  // the user joins while the panel is visible
  EXPECT_TRUE(Shown("Scores"));
  Send(Of<ContributionEvent>(40, "a battle"), first);
  // The two texts are joined without a space, hence "Reda battle".
  EXPECT_EQ(TextOf("Member/Name") + TextOf("Member/Source"), "Reda battle");

  IEntity& second = With(Of<MembershipComponent>(MembershipComponent::Invited));
  // This contribution belongs to the newer competition; the first one's source must be back when
  // the newer one is deleted.
  Send(Of<ContributionEvent>(1), second);
  EXPECT_TRUE(Shown("Invitation") && !Shown("Member") && !Shown("Scores"));
  // A prize makes the scores visible even while the user is merely invited; deleting it hides them
  // again.
  IEntity& prize = With(CompetitionPrizeComponent());
  EXPECT_TRUE(Shown("Scores"));
  Engine().DeleteEntity(prize);
  EXPECT_FALSE(Shown("Scores"));
  Engine().DeleteEntity(second);
  EXPECT_EQ(TextOf("Member/Name") + TextOf("Member/Source"), "Reda battle");
  EXPECT_TRUE(Shown("Scores") && !Shown("Invitation"));
}

TEST_F(Standing, NewCompetitionListsItsOwnParticipants) {
  Make({600, 600}, &RankedRowList::Build);
  const EntityId red = With(Of<ParticipantInfoComponent>("", "", "Red")).Id(),
                 blue = With(Of<ParticipantInfoComponent>("", "", "Blue")).Id();
  using Scores = OrderedMap<EntityId, std::int64_t>;
  // No entity has this id, so there is no name to show and its score gets no row.
  constexpr EntityId notShared = 123456;
  IEntity& first = With(Of<ScoresComponent>(9, Scores{{red, 4}, {blue, 5}, {notShared, 0}}));
  EXPECT_THAT(Texts("RankedRow/Name"), ElementsAre("Blue", "Red"));
  EXPECT_FALSE(Shown("RankedRow/Own"));
  Give(first, Of<OwnParticipantLink>(red));
  EXPECT_TRUE(Shown("RankedRow/Own"));
  Engine().DeleteEntity(first);
  With(Of<ScoresComponent>(1, Scores{{blue, 1}}));
  EXPECT_THAT(Texts("RankedRow/Name"), ElementsAre("Blue"));
}

TEST_F(Standing, UsersSideIsHiddenWhenTheUserLeavesItOrTheServerRemovesIt) {
  const Ref<OwnerPanel> panel = View<OwnerPanel>("Owner", [](OwnerPanel& owner, GameObject& object) {
    owner.Kind = OwnerPanel::OfUser;
    owner.Group = object.AddComponent<CanvasGroup>();
    owner.Icon = Ui::Icon(object, "Sign");
    owner.NameText = Ui::Label(object, "Name");
  });
  IEntity& side = With(Of<ParticipantInfoComponent>("", "", "Red"));
  Give(User, Of<OwnParticipantLink>(side.Id()));
  EXPECT_EQ(panel->Group->Alpha, 1);
  User.RemoveComponentOf<OwnParticipantLink>();
  EXPECT_EQ(panel->Group->Alpha, 0);
  Give(User, Of<OwnParticipantLink>(side.Id()));
  EXPECT_EQ(panel->Group->Alpha, 1);
  // Another side exists when the user's side is deleted, so the panel must not fall back on
  // whichever remains. The user's link still holds the deleted id at that moment.
  With(Of<ParticipantInfoComponent>("", "", "Blue"));
  Engine().DeleteEntity(side);
  EXPECT_EQ(panel->Group->Alpha, 0);
}

}  // namespace
}  // namespace game
