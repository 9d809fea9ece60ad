/*
 * Checks the profile popup, which shows the reward of the next level, the player's rating and the
 * top scorers of the last battle, and the helper that picks the entry with the highest value.
 */
#include "menus/rewards/level_reward_rows.h"

#include "menus/navigation/navigation_world.h"
#include "model/items/item_components.h"
#include "model/user/battle_statistics.h"

namespace game {
namespace {

struct Profile : testing::Test, NavigationWorld {
  Profile() : NavigationWorld({"LevelProgressViewSystem", "LevelRewardSystem"}) {}
};

TEST_F(Profile, LevelWithoutTextShowsNoReward) {
  With(Of<LevelRewardTextsComponent>(std::vector<std::string>{"", "Crate"}));
  Give(User, Of<PointsComponent>(0), Of<LevelComponent>(0), Of<LevelTableComponent>(std::vector<int>{100, 200, 600}));
  // The level follows from the points, as LevelComponent stays 0. Points of 150 are past the first
  // threshold, where no text is left, and 600 reaches the last one, so there is no next level to
  // show.
  for (const auto& [points, reward] : {std::pair(0, "Crate"), {150, ""}, {600, "(not shown)"}}) {
    User.GetComponentOf<PointsComponent>().Points = points;
    const auto popup = BuildProfilePopup(*Canvas);
    popup->Show();
    Frames(2);
    EXPECT_EQ(TextOf("Reward/Text"), reward);
    // The popup is destroyed at once so that the next pass finds a single reward text.
    Object::DestroyImmediate(popup->GetGameObject());
  }
}

TEST_F(Profile, PlaceAppearsWhenTheServerHasRatedThePlayer) {
  BuildProfilePopup(*Canvas)->Show();
  Frames(2);
  EXPECT_FALSE(Shown("Rating"));
  Give(User, Of<RatingComponent>(1500.0, std::int64_t{17}, "rank"));
  // The rating arrives while the popup is open, and the place still appears.
  EXPECT_EQ(TextOf("Rating/Place"), "17");
}

TEST_F(Profile, PopupNamesTopScorersOfLastBattle) {
  SideScoresComponent scores;
  // The user's 120 beats 80, so the user is named for the first side.
  scores.First = {{User.Id(), 120}, {77, 80}};
  scores.Second = {{78, 90}};
  Give(User, scores);
  BuildProfilePopup(*Canvas)->Show();
  Frames(2);
  EXPECT_EQ(TextOf("First/Name") + TextOf("First/Score"), "Ann[120]");
  EXPECT_EQ(TextOf("Second/Name") + TextOf("Second/Score"), "[90]") << "the server has not shared this player yet";
}

TEST(EntryListStats, LastOfSeveralHighestValuesWins) {
  using Pairs = std::vector<std::pair<EntityId, int>>;
  // The ids 9 and 4 share the highest value, 8, and the later one is returned.
  EXPECT_EQ(EntryListStats::Aggregate(Pairs{{7, 5}, {9, 8}, {4, 8}, {1, 2}}), 4);
  EXPECT_THROW(EntryListStats::Aggregate(Pairs()), InvalidOperationError);
}

}  // namespace
}  // namespace game
