/*
 * Checks that the bar and the text of the level progress follow the user's components, and that
 * the progress calculation copes with levels outside the table and with an empty table. The views
 * are refreshed by an event, while the calculation is also queried directly.
 */
#include "menus/home/level_progress_view.h"

#include "menus/navigation/navigation_world.h"
#include "menus/rewards/level_reward_rows.h"
#include "model/items/item_components.h"
#include "services/config/language_setting.h"
#include "ui/building/ui_tree.h"
#include "ui/gauges/fill_bar.h"

namespace game {
namespace {

class LevelViews : public testing::Test, protected NavigationWorld {
 protected:
  // The language is fixed because the expected "9,000" depends on its thousands separator.
  LevelViews() : NavigationWorld({"LevelProgressViewSystem"}) { LanguageSetting::Set(LanguageSetting::English); }
};

TEST_F(LevelViews, LevelProgressFollowsTheUser) {
  auto fill = Make<ProgressFillView>([](auto& view, GameObject& object) {
    Ui::OwnEntity(object);
    object.AddComponent<Image>();
    view.Bar = object.AddComponent<FillBar>();
    view.Bar->Image = FillBar::AddThinBar(object, "Line");
    object.AddComponent<ProgressTextView>()->Label = Ui::Label(object, "Points");
  });
  Give(User, PointsComponent(), Of<LevelComponent>(1), Of<LevelTableComponent>(std::vector<int>{50, 200, 600}));
  // The text keeps the true points even where the bar is clamped, as with 700 of 600. Levels 4 and
  // -1 lie outside the table and give the bare points and a full bar.
  const struct {
    int Level, Points;
    const char* Text;
    float Fill;
  } cases[] = {{1, 50, "50 / 200", 0.25f}, {2, 300, "300 / 600", 0.25f}, {2, 100, "100 / 600", 0},
               {2, 700, "700 / 600", 1},   {3, 650, "650", 1},  // the last level of the table
               {4, 9000, "9,000", 1},      {-1, 9000, "9,000", 1}};
  for (auto [level, points, text, share] : cases) {
    User.GetComponentOf<LevelComponent>().Level = level;
    User.GetComponentOf<PointsComponent>().Points = points;
    Send(LevelChangedEvent(), User);
    EXPECT_EQ(TextOf("Points"), text);
    EXPECT_FLOAT_EQ(fill->Bar->Fill(), share) << text;
  }
  EXPECT_EQ(CurrentUser::Progress().Total, 9000);
  User.GetComponentOf<LevelTableComponent>().Thresholds = {0, 200, 500};
  User.GetComponentOf<PointsComponent>().Points = 300;
  // LevelComponent is still -1 from the last case, so this level comes from the points: 300 lies
  // between 200 and 500.
  EXPECT_EQ(CurrentUser::Progress().Level, 1) << "the player has reached the second threshold";
  // Without thresholds the total is 0, although the user still has 300 points.
  User.GetComponentOf<LevelTableComponent>().Thresholds.clear();
  EXPECT_EQ(CurrentUser::Progress().Total, 0);
}

}  // namespace
}  // namespace game
