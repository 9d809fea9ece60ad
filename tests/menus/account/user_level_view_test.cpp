/*
 * Shows a user's name, level and progress in a ServiceTextLabel and compares the texts. The
 * progress is asked for with a LevelProgressRequestEvent; ProgressSystem, registered beside the
 * menu's installer, computes it from points and thresholds and writes it into the event. The
 * answer has to be there before Refresh returns, since the test reads the texts straight after.
 */
#include "menus/account/user_level_view.h"

#include "model/user/level_progress_request.h"
#include "model/user/user_components.h"
#include "support/menu_world.h"

namespace game {
namespace {

/// Answers progress requests from the user's points and table, as the menu does.
struct ProgressSystem : EntityLookup {
  // A request reaches Answer only for an entity that has both components.
  struct UserNode : Node {
    Has<PointsComponent> Points;
    Has<LevelTableComponent> Table;
  };
  ProgressSystem() { On<&ProgressSystem::Answer>(); }
  void Answer(LevelProgressRequestEvent& event, UserNode& user) {
    event.Progress = LevelProgress(user.Points->Points, user.Table->Thresholds);
  }
};

struct UserLevels : testing::Test {
  test::MenuWorld world{[](IEngineService& engine) {
    Installers::Run("MenuScreensInstaller.Install", engine);
    engine.RegisterSystem<ProgressSystem>();
  }};
};

TEST_F(UserLevels, LabelShowsNameLevelAndProgressOfUser) {
  world.SetText("progress", "{0} of {1}");
  auto label =
      world
          .Add("User",
               [](GameObject& object) {
                 auto view = object.AddComponent<ServiceTextLabel>();
                 view->ProgressSlider = object.Child("Slider")->AddComponent<Slider>();
                 for (auto* text : {&view->LevelText, &view->NextLevelText, &view->ProgressText, &view->NameText}) {
                   *text = object.Child("Text")->AddComponent<Text>();
                 }
                 view->ProgressTemplate = {"progress"};
               })
          ->GetComponent<ServiceTextLabel>();
  EXPECT_EQ(label->NameText->Content(), "") << "the player is not signed in";

  IEntity& user = world.Entity("User");
  user.AddComponentOf<NameTextComponent>([](auto& name) { name.Text = "Ann"; });
  user.AddComponentOf<PointsComponent>([](auto& points) { points.Points = 350; });
  user.AddComponentOf<LevelTableComponent>([](auto& table) { table.Thresholds = {100, 250, 500}; });
  user.AddComponentOf<CurrentUserComponent>();
  label->Refresh();
  EXPECT_EQ(label->NameText->Content(), "Ann");
  // 350 points have passed 100 and 250, which makes level 3. The step from 250 to 500 is 250 wide
  // and 100 of it are done, so the slider stands at 100 / 250 = 0.4.
  EXPECT_EQ(label->LevelText->Content(), "3");
  EXPECT_EQ(label->NextLevelText->Content(), "4");
  EXPECT_EQ(label->ProgressText->Content(), "100 of 250");
  EXPECT_FLOAT_EQ(label->ProgressSlider->Value(), 0.4f);
  // Too large for a signed 32-bit number, and past the last threshold of 500: level 4 is the top
  // and has no next level.
  user.GetComponentOf<PointsComponent>().Points = 3'000'000'000;
  label->Refresh();
  EXPECT_EQ(label->LevelText->Content(), "4");
  EXPECT_EQ(label->NextLevelText->Content(), "");
  user.RemoveComponentOf<CurrentUserComponent>();
  EXPECT_FALSE(CurrentUser::Entity());
}

}  // namespace
}  // namespace game
