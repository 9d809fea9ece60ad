/*
 * Follows one gain through a bar of five segments. Setup fixes the label, the colours and the
 * fills from before the gain. StartFillAnimation then plays the gain while the world's clock runs.
 */
#include "extras/ui/gauges/segmented_progress_bar.h"

#include "ui/gauges/moving_bars.h"
#include "ui/layout/reveal_clip.h"
#include "ui/widget_world.h"

namespace game {
namespace {

TEST(SegmentedProgressBar, TheGainFillsSegmentBySegment) {
  WidgetWorld world;
  auto bar = world.Make<SegmentedProgressBar>([](auto& made, GameObject& object) {
    made.Label = Ui::Label(object, "Label");
    for (int i = 0; i < 5; ++i) {
      made.Segments.push_back(Ui::Add<RevealBar>(object, "Segment", [](RevealBar& segment) {
        for (auto* clip : {&segment.Primary, &segment.Rest, &segment.Secondary}) {
          *clip = Ui::Add<Image>(*segment.GetGameObject(), "Part")->GetGameObject()->AddComponent<RectRevealClip>();
        }
      }));
    }
  });
  bar->Setup(250, 100, 60);
  // Before the gain of 60 the total was 190, which at 100 a segment fills the first and 0.9 of the
  // second.
  EXPECT_THAT(bar->PreviousFills, ElementsAre(1, 0.9f, 0, 0, 0));
  EXPECT_EQ(bar->Label->Content(), "250 / 500");
  EXPECT_EQ(bar->Segments[1]->PartA()->Color(), SegmentedProgressBar::FullColour);
  EXPECT_EQ(bar->Segments[2]->PartB()->Color(), SegmentedProgressBar::CurrentColour);
  EXPECT_EQ(bar->Segments[3]->PartA()->Color(), Color::White);

  auto reach = [&](int segment) { return bar->Segments[segment]->Secondary->GetEnd(); };
  bar->StartFillAnimation();
  world.Run(0.55f);
  // The third segment waits until the second is full. It later stops at 0.5, since 250 is two and
  // a half segments.
  EXPECT_EQ(std::pair(reach(1), reach(2)), std::pair(1.0f, 0.0f));
  world.Run(0.35f);
  EXPECT_EQ(reach(2), 0.5f);
  // With a segment size of zero the total can't be divided into segments.
  EXPECT_THROW(bar->Setup(1, 0, 0), DivideByZeroError);
}

}  // namespace
}  // namespace game
