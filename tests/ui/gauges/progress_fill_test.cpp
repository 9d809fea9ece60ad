/*
 * Sets a curve-driven fill to several values and checks where its mark stands and whether it is
 * visible.
 */
#include "ui/gauges/progress_fill.h"

#include "menus/navigation/navigation_world.h"

namespace game {
namespace {

struct ProgressFills : testing::Test, NavigationWorld {};

TEST_F(ProgressFills, TheMarkIsHiddenWhenTheBarIsEmptyOrFull) {
  auto bar = Make<CurveProgressFill>([](auto& view, GameObject& object) {
    view.Fill = Ui::Child(object, "Mark")->template GetComponent<RectTransform>();
    view.TopCurve = AnimationCurve::Linear(0, 0, 1, 20);
  });
  // Only exactly 0 and 1 hide the mark; 1.2 shows it at 480, beyond the 400 that stands for full.
  for (auto [value, isShown] : {std::pair{0.0f, false}, {1.0f, false}, {1.2f, true}, {0.5f, true}}) {
    bar->SetProgress(value);
    EXPECT_EQ(IsShown(bar->Fill), isShown);
    EXPECT_FLOAT_EQ(bar->Fill->AnchoredPosition().X, 400 * value);
  }
  // The last value, 0.5, reads 10 from the curve, applied as a negative top offset.
  EXPECT_FLOAT_EQ(bar->Fill->OffsetMax().Y, -10);
}

}  // namespace
}  // namespace game
