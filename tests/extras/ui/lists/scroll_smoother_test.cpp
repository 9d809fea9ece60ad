/*
 * Starts the smoother on a scroll bar that already has a value and follows it to the end.
 */
#include "extras/ui/lists/scroll_smoother.h"

#include "menus/items/item_world.h"
#include "ui/building/ui_tree.h"

using namespace game;

namespace {

using namespace test;

class SmoothScrolling : public ItemTest {
 protected:
  Ref<Text> Label() { return Ui::Label(*Canvas, "Label"); }
};

TEST_F(SmoothScrolling, AScrollBarAnimatesToItsValue) {
  auto smoother = Add("Smoother")->AddComponent<ScrollSmoother>();
  smoother->Scrollbar = Add("Bar")->AddComponent<Scrollbar>();
  smoother->Scrollbar->SetValue(0.8f);
  // Begin takes the bar's present value, 0.8, as the goal and starts over from the low end: one
  // frame later the bar is at a tenth of it.
  smoother->Begin();
  Frame();
  EXPECT_NEAR(smoother->Scrollbar->Value(), 0.08f, 1e-4f);
  Run(2);
  EXPECT_EQ(smoother->Scrollbar->Value(), 0.8f);
  EXPECT_FALSE(smoother->Animating);
}

}  // namespace
