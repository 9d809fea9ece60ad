#include <gtest/gtest.h>

#include "app/game_run.h"
#include "platform/machine/testing.h"
#include "support/screen_check.h"

namespace test {
namespace {

using Way = std::vector<std::string_view>;

class ScreensRoad : public testing::Test {
 protected:
  ScreensRoad() {
    EXPECT_TRUE(game.Until([] { return GameRun::Shown("Home/Play") != nullptr; }));
    game.Run(2);
  }

  void Look(const std::string& name) {
    for (auto [width, height] : {std::pair{1280, 720}, {1920, 1080}}) {
      platform::Resize(width, height);
      game.Run(0.5f);
      CheckScreen(platform::FormatText("{0}-{1}", name, width));
    }
  }

  PracticeMachine machine;
  GameRun game{machine};
};

TEST_F(ScreensRoad, EveryScreenOfTheMenuCanBeReadAndUsed) {
  const std::pair<const char*, Way> screens[] = {
      {"home", {}},
      {"garage", {"Bar/Garage"}},
      {"hulls", {"Bar/Garage", "Sections/Hulls"}},
      {"weapons", {"Bar/Garage", "Sections/Weapons"}},
      {"looks", {"Bar/Garage", "Sections/Looks"}},
      {"upgrades", {"Bar/Garage", "Sections/Looks", "Views/Upgrades"}},
      {"boosts", {"Bar/Garage", "Sections/Boosts"}},
      {"offers", {"Bar/Garage", "Sections/Offers"}},
      {"modules", {"Bar/Modules"}},
      {"store", {"Bar/Store"}},
      {"players", {"Bar/Players"}},
      {"settings", {"Bar/Settings"}},
      {"battle", {"Bar/Battle"}},
      {"sign-out", {"Bar/SignOut"}},
  };
  for (const auto& [name, way] : screens) {
    for (auto button : way) game.Click(button);
    Look(name);
    platform::Tap(platform::KeyCode::Escape);  // a popup goes first
    game.Run(0.5f);
    game.Click("Bar/Home");
  }
}

}  // namespace
}  // namespace test
