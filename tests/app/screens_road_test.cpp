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

  /// In a large window and a small one. With `SCREENS=folder` the pictures are written in any case.
  void Look(const std::string& name) {
    const char* folder = std::getenv("SCREENS");
    for (auto [width, height] : {std::pair{1280, 720}, {1920, 1080}}) {
      platform::Resize(width, height);
      game.Run(0.5f);
      const auto picture =
          std::filesystem::path(folder ? folder : "screens") / platform::FormatText("{0}-{1}.svg", name, width);
      const auto faults = ScreenFaults();
      if (folder || !faults.empty()) DrawScreen(picture);
      for (const std::string& fault : faults) ADD_FAILURE() << picture.string() << ": " << fault;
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
