/*
 * Builds a badge for several states of a win series and compares the texts it shows. The series is
 * put on the user before the badge is made, so the badge must read it while it opens.
 */
#include "menus/rewards/progress_badge.h"

#include <gtest/gtest.h>

#include "menus/navigation/navigation_world.h"
#include "ui/building/ui_tree.h"

namespace game {
namespace {

struct ProgressBadges : testing::Test, NavigationWorld {
  ProgressBadges() : NavigationWorld({"ProgressBadgeSystem"}) {}
};

TEST_F(ProgressBadges, BadgeShowsSeriesOrPause) {
  SetText("seriesLevel", "{0} won"), SetText("seriesPause", "wait {0}"), SetText("seriesBattles", "{0} battles");
  SetText("seriesRunning", "running"), SetText("seriesComplete", "complete"), SetText("seriesBroken", "broken");
  SetText("seriesBonus", "{0}");
  // A factor of 1.25 is shown as a bonus of 25%. A series at its limit, 4 of 4, loses the numeral
  // and the bonus, a fourth value of 5 turns the badge into a pause, and zero wins leave it
  // without text.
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

}  // namespace
}  // namespace game
