/*
 * Changes the player's coins on the server and checks the counts on the badges of the menu. A
 * count appears when more items can be bought and goes down as the player opens the sections that
 * show them. The steps build on each other, so their order matters.
 */
#include "app/game_run.h"
#include "model/user/user_components.h"
#include "practice/practice_player.h"

namespace game {
namespace {

using test::GameRun;

TEST(NewItemsRoad, BadgesCountNewItemsUntilThePlayerSeesThem) {
  test::PracticeMachine machine;
  GameRun game{machine};
  // Runs the game before reading, so that a change made just before can reach the badge.
  const auto shows = [&](std::string_view badge, std::string_view count) {
    game.Run(0.7f);
    EXPECT_EQ(GameRun::TextOf(FormatText("{0}/NewItems/Number", badge)), count) << badge;
  };
  constexpr std::string_view none = "(not shown)";
  const auto have = [&](std::int64_t coins) {
    PracticePlayer& player = machine.Server.Player();
    player.Client.Change<PrimaryBalanceComponent>(player.User(), [=](auto& balance) { balance.Amount = coins; });
  };
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("Home/Play") && GameRun::Shown("Level/Points"); }));
  game.Run(2);
  have(1000);
  shows("Bar/Garage", none);
  have(2400);
  // One hull and one weapon make up the two, as opening their sections one after the other shows
  // below.
  shows("Bar/Garage", "2");
  shows("Bar/Modules", "1");

  game.Click("Bar/Garage");
  shows("Sections/Hulls", "1");
  game.Click("Sections/Hulls");
  shows("Bar/Garage", "1");
  shows("Sections/Hulls", none);
  game.Click("Sections/Weapons");
  shows("Bar/Garage", none);
  have(2500);
  shows("Bar/Garage", "1");  // the next gun can be bought

  game.Click("Bar/Modules");
  game.Run(0.5f);
  game.Click("Top/Buttons/Close");
  shows("Bar/Modules", none);
}

}  // namespace
}  // namespace game
