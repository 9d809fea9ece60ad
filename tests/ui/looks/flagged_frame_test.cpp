/*
 * Builds an AnimatorFlagView with its frame, parts and badge, switches its flag and highlight on
 * and then hides it. A GraphicColorGroup on the frame carries the highlight colour over to an
 * unrelated image.
 */
#include "ui/looks/flagged_frame.h"

#include "extras/ui/looks/graphic_color_group.h"
#include "platform/animation/animator.h"
#include "ui/building/ui_tree.h"
#include "ui/small_views.h"

namespace game {
namespace {

struct FlaggedFrames : SmallViews {};

TEST_F(FlaggedFrames, AFrameAppliesItsFlagAndHighlightColour) {
  auto frame = Make<AnimatorFlagView>([](auto& made, GameObject& object) {
    object.AddComponent<Animator>();
    made.Frame = Ui::Add<Image>(object, "Frame");
    for (auto* part : {&made.Part1, &made.Part2, &made.Part3, &made.Part4, &made.Part5, &made.Badge})
      *part = Ui::Child(object, "Part");
  });
  frame->SetFlagOn();
  frame->SetHighlight(true);
  EXPECT_TRUE(frame->GetComponent<Animator>()->GetBool(AnimatorFlagView::FlagParameter));
  // The group sits on the frame's own object and takes its colour from there, so it is applied
  // after the highlight is set.
  auto group = frame->Frame->GetGameObject()->AddComponent<GraphicColorGroup>();
  auto other = Make<Image>();
  group->Targets = {other};
  group->Apply();
  EXPECT_EQ(other->Color(), Color::Yellow);
  frame->HideAll();
  // Part3 stands for the numbered parts; the badge must survive HideAll.
  EXPECT_FALSE(frame->Part3->ActiveSelf() || frame->Frame->GetGameObject()->ActiveSelf());
  EXPECT_TRUE(frame->Badge->ActiveSelf());
}

}  // namespace
}  // namespace game
