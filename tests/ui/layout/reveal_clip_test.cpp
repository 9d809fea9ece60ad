/*
 * Checks that a clip limits its own renderer and its child's to the span between start and end.
 */
#include "ui/layout/reveal_clip.h"

#include "ui/reveal_clips.h"

namespace game {
namespace {

struct ClippedParts : RevealClips {};

TEST_F(ClippedParts, AClipShowsOnlyThePartBetweenStartAndEnd) {
  auto clip = Clip("Bar");
  Ref<Image> inner = clip->GetGameObject()->Child("Icon")->AddComponent<Image>();
  clip->SetStart(0.25f);
  clip->SetEnd(0.75f);
  // The bar is 200 wide around its centre, so 0.25 to 0.75 covers x from -50 to 50.
  EXPECT_EQ(clip->GetComponent<CanvasRenderer>()->ClipRect(), Rect(-50, -25, 100, 50));
  EXPECT_EQ(inner->GetComponent<CanvasRenderer>()->ClipRect(), Rect(-50, -25, 100, 50));
  clip->Axis = RevealAxis::Vertical;
  // Changing the axis field needs this call to take effect.
  clip->ApplyClip();
  EXPECT_EQ(clip->GetComponent<CanvasRenderer>()->ClipRect(), Rect(-100, -12.5f, 200, 25));
  clip->SetStart(-1);
  clip->SetEnd(2);
  // The values -1 and 2 act as 0 and 1.
  EXPECT_EQ(clip->GetComponent<CanvasRenderer>()->ClipRect(), Rect(-100, -25, 200, 50));
}

}  // namespace
}  // namespace game
