/*
 * Runs a tween that moves the offsets of a rectangle to zero, then checks that enabling it starts
 * again from the offset the rectangle had at first.
 */
#include "ui/animation/rect_fill_tween.h"

#include "menus/items/item_world.h"
#include "ui/building/ui_tree.h"

using namespace game;

namespace {

using namespace test;

class GrowingRectangles : public ItemTest {
 protected:
  Ref<Text> Label() { return Ui::Label(*Canvas, "Label"); }
};

TEST_F(GrowingRectangles, EnablingTheTweenRestartsItFromTheFirstSize) {
  auto rectangle = Ui::Fill(*Add("Picture"));
  rectangle->SetOffsetMin({40, 20});
  auto tween = Make([&](GameObject& object) {
    auto made = object.AddComponent<RectFillTween>();
    made->Targets = {rectangle};
    return made;
  });
  Run(1.1f);
  EXPECT_EQ(rectangle->OffsetMin(), Vector2(0, 0));
  tween->SetEnabled(true);
  // No frame runs in between, so the enabling itself must put the offset back.
  EXPECT_EQ(rectangle->OffsetMin(), Vector2(40, 20));
}

}  // namespace
