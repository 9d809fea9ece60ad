#include "extras/ui/gauges/segmented_fill_bar.h"

#include "menus/items/item_world.h"
#include "ui/building/ui_tree.h"
#include "ui/layout/reveal_clip.h"
#include "ui/tooltips/tooltip.h"

using namespace game;

namespace {

using namespace test;

class SegmentedBars : public ItemTest {
 protected:
  Ref<Text> Label() { return Ui::Label(*Canvas, "Label"); }
};

TEST_F(SegmentedBars, SegmentsFillOneAfterTheOther) {
  auto bar = Add("Bar")->AddComponent<SegmentedFillBar>();
  for (int i = 0; i < 3; ++i)
    bar->Segments.push_back(Ui::Picture(*Canvas, "Segment")->GetGameObject()->AddComponent<RectRevealClip>());
  bar->CountText = Label();
  bar->ValueTip = Add("Tip")->AddComponent<TooltipSource>();
  bar->Configure(12, 4);
  bar->SetValue(5);
  std::vector<float> ends;
  for (auto& segment : bar->Segments) ends.push_back(segment->GetEnd());
  EXPECT_THAT(ends, ElementsAre(1, 0.25f, 0));
  EXPECT_EQ(bar->Segments[1]->GetComponent<Graphic>()->Color(), bar->PartialColor);
  EXPECT_EQ(bar->CountText->Content() + bar->ValueTip->Text, "(1)5 / 12");
  bar->Configure(12, 0);
  EXPECT_THROW(bar->SetValue(5), DivideByZeroError);
}

}  // namespace
