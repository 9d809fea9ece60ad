/*
 * Checks labels and icons that turn a number or key into what is shown: a scaled number, a
 * formatted value, an icon chosen by level and an animated counter. Each view is wired to its
 * parts when it is made, then given a value and read back.
 */
#include "ui/entities/icon_views.h"

#include "extras/ui/numbers/scaled_number_label.h"
#include "platform/animation/animator.h"
#include "ui/building/ui_tree.h"
#include "ui/numbers/animated_counter_text.h"
#include "ui/small_views.h"

namespace game {
namespace {

struct IconLabels : SmallViews {};

TEST_F(IconLabels, LabelsShowScaledAndFormattedNumbers) {
  auto scaled = Make<ScaledNumberLabel>([](auto& made, GameObject& object) {
    made.Factor = 1.5f;
    object.AddComponent<Text>()->SetContent("25");
  });
  scaled->Apply();
  // 25 * 1.5 is 37.5, and the fraction is dropped.
  EXPECT_EQ(scaled->GetComponent<Text>()->Content(), "37");

  auto price = Make<IconValueLabel>([](auto& made, GameObject& object) {
    made.Icon = Ui::Icon(object, "Icon");
    made.Text = Ui::Label(object, "Text");
    made.Format = "x{0}";
  });
  price->SetIconKey("coin");
  price->SetValue(7);
  EXPECT_EQ(price->IconKey() + price->Text->Content(), "coinx7");

  auto level = Make<IconView>([](auto& made, GameObject& object) {
    made.LevelIcon = Ui::Icon(object, "Level");
    // Names and Keys belong together by position, so the level, written as "6", selects "six".
    made.LevelIcon->Names = {"6"}, made.LevelIcon->Keys = {"six"};
  });
  level->SetLevel(6);
  EXPECT_EQ(level->LevelIcon->Key, "six");

  // From 2^24 on, a float cannot represent each integer.
  auto counter = Make<AnimatedCounterText>([](auto& made, GameObject& object) {
    object.AddComponent<Animator>();
    made.Text = object.AddComponent<Text>();
    made.Format = "{0}";
  });
  counter->AnimateTo(0);
  world.Frame();
  EXPECT_EQ(counter->Text->Content(), "0") << "the first count starts at 0";
  // At this size floats are 2 apart, so an odd number is rounded. Counting down from it must still
  // end at exactly 10.
  counter->SetImmediate(20'000'003);
  counter->AnimateTo(10);
  world.Run(5);
  EXPECT_EQ(counter->Text->Content(), "10");
}

}  // namespace
}  // namespace game
