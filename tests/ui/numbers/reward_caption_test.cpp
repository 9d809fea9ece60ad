/*
 * Checks that AmountCaption joins the formatted amount with its suffix, and shows progress both as
 * text and as the end of a clip.
 */
#include "ui/numbers/reward_caption.h"

#include "ui/layout/reveal_clip.h"
#include "ui/widget_world.h"

namespace game {
namespace {

TEST(AmountCaption, ShowsAmountAndProgress) {
  WidgetWorld world;
  world.SetText("amount", "{0} coins");
  world.SetText("more", " and more");
  auto caption = world.Make<AmountCaption>([](auto& made, GameObject& object) {
    made.AmountCaptionText = Ui::Label(object, "Amount");
    made.ProgressCaptionText = Ui::Label(object, "Progress");
    made.ProgressClip = Ui::Add<RectRevealClip>(object, "Clip");
    made.AmountFormatKey = {"amount"};
    made.SuffixKey = {"more"};
  });
  caption->SetAmount(5, false);
  // A total of 0 gives a share of 0 instead of a division by zero, 9 of 4 stops at 1, and 1 of 4
  // is 0.25.
  for (auto [done, total, share] : {std::tuple(0, 0, 0.0f), std::tuple(9, 4, 1.0f), std::tuple(1, 4, 0.25f)}) {
    caption->SetProgress(done, total);
    EXPECT_EQ(caption->ProgressClip->GetEnd(), share);
  }
  EXPECT_THAT(TextsIn(caption), ElementsAre("5 coins and more", "1 / 4"));
}

}  // namespace
}  // namespace game
