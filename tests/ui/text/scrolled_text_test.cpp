/*
 * Checks that a label moves its vertical pivot to fit its scrollbar and keeps its text.
 */
#include "ui/text/scrolled_text.h"

#include "ui/building/ui_tree.h"
#include "ui/small_views.h"

namespace game {
namespace {

struct ScrolledTexts : SmallViews {};

TEST_F(ScrolledTexts, ATextIsAlignedToTheTopOnlyWhileItCanScroll) {
  auto label = Make<AutoSizedLabel>([](auto& made, GameObject& object) {
    object.AddComponent<Text>();
    made.Scrollbar = Ui::Add<Scrollbar>(object, "Bar");
  });
  label->SetTextAndRebuild("long");
  for (bool canScroll : {true, false}) {
    // An active scrollbar means the text can scroll; one frame later the pivot is 1, the top, or
    // else 0.
    label->Scrollbar->GetGameObject()->SetActive(canScroll);
    world.Frame();
    EXPECT_EQ(label->GetRectTransform()->Pivot().Y, canScroll ? 1 : 0);
  }
  EXPECT_EQ(label->Text(), "long");
}

}  // namespace
}  // namespace game
