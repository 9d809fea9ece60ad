#include "extras/ui/gauges/curve_progress_counter.h"

#include "menus/navigation/navigation_world.h"

namespace game {
namespace {

struct CurveCounters : testing::Test, NavigationWorld {};

TEST_F(CurveCounters, ACounterFollowsItsCurve) {
  auto counter = Make<CurveProgressCounter>([](auto& made, GameObject& object) {
    made.Slider = Ui::Add<Slider>(object, "Slider");
    made.Slider->SetMaxValue(1000);
    made.Text = Ui::Label(object, "Count");
    made.Target = object.AddComponent<Animator>()->GetGameObject();
    made.Curve = AnimationCurve::Linear(0, 0, 1, 1);
  });
  counter->From = 3, counter->To = 7, counter->Total = 7, counter->Duration = 2;
  counter->StartRequested = true;
  Frame();
  Frame(1.01f);
  EXPECT_EQ(TextOf("Count"), "5 / 7");
  EXPECT_NEAR(counter->Slider->Value(), 502, 1);
  EXPECT_FALSE(WasSet(counter->Target, "Reached"));
  Frame(1);
  EXPECT_TRUE(WasSet(counter->Target, "Reached") && !WasSet(counter->Target, "WasFull") && !counter->Running);
}

}  // namespace
}  // namespace game
