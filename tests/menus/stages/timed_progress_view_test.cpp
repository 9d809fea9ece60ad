/*
 * Starts a timed progress view twice and checks its texts and how its fill moves.
 */
#include "menus/stages/timed_progress_view.h"

#include "menus/navigation/navigation_world.h"

namespace game {
namespace {

struct TimedProgress : testing::Test, NavigationWorld {};

TEST_F(TimedProgress, TimedProgressRisesAtOnceAndSinksSlowly) {
  auto view = Make<TimedProgressView>([](auto& made, GameObject& object) {
    made.RunningPart = Ui::Label(object, "Percent")->GetGameObject();
    made.OtherPart = Ui::Child(object, "Other");
    made.RemainingLabel = Ui::Label(object, "Left");
    made.RemainingMirror = Ui::Label(object, "Mirror");
    made.Fill = Ui::Add<Image>(object, "Fill");
    made.Fill->SetFillAmount(0);
    made.Duration = 1e9f;
    made.EndTime = {1e9f};
  });
  // After 0.4 seconds 20.1 of 100 are left: 79.9 percent and 20.1 seconds, both rounded down.
  view->Start(GameTime::Now() + 20.5f, 100, false);
  Frame(0.4f);
  EXPECT_EQ(TextOf("Percent") + " " + TextOf("Mirror"), "79% 00:20");
  // The progress drops from about 0.8 to 0.1. A tenth of a second later the fill is halfway, at
  // 0.45.
  view->Start(GameTime::Now() + 90, 100, true);
  Frame(0.1f);
  EXPECT_NEAR(view->Fill->FillAmount(), 0.45f, 0.001f);
  EXPECT_FALSE(Shown("Percent"));
}

}  // namespace
}  // namespace game
