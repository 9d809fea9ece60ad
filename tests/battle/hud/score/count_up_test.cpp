/*
 * Checks the animated counting of experience and of plain amounts after a battle. Both views are
 * built by hand with the parts they write to, and Play starts them with a listener that is told
 * about the end. No real animation runs: the tests set the AnimatedValue themselves, and the view
 * picks it up in the next frame.
 */
#include "battle/hud/score/count_up.h"

#include <gtest/gtest.h>

#include "battle/hud/hud_test.h"

namespace game {
namespace {

using CountUpTest = HudTest;

// Counts the calls instead of setting a flag, so that a second report of the same end is noticed.
struct EndCounter : Behaviour, ICountUpListener {
  int Ends = 0;
  void CountFinished() override { ++Ends; }
};

TEST_F(CountUpTest, ExperienceCountsUpThroughTheLevels) {
  auto& end = Add<EndCounter>([](GameObject&, EndCounter&) {});
  auto& view = Add<LevelCountUp>([](GameObject& object, LevelCountUp& widget) {
    auto icon = [&](const char* name) {
      auto added = object.Child(name)->AddComponent<SpriteByKeyImage>();
      added->GetGameObject()->AddComponent<Image>();
      added->Names = added->Keys = {"1", "2", "3", "4"};
      return added;
    };
    widget.CurrentLevelIcon = icon("Now");
    widget.NextLevelIcon = icon("Next");
    widget.Bar = object.AddComponent<LevelProgressBar>();
    for (auto* text : {&widget.Bar->InLevelText, &widget.Bar->SpanText, &widget.Bar->GainText}) {
      *text = object.Child("Text")->AddComponent<Text>();
    }
    auto bar = object.Child("Bar");
    bar->AddComponent<RectTransform>();
    widget.Bar->Bar = bar->AddComponent<TwoLayerBar>();
    widget.Bar->Bar->Build();
  });
  // Counts from 50 to 300 experience with level limits at 100, 250 and 500. The bar starts at 50
  // of 100, which is 0.5.
  view.Play(end, 50, 300, {100, 250, 500});
  EXPECT_EQ(view.Bar->Bar->BaseValue, 0.5f);
  auto value = view.GetComponent<AnimatedValue>();
  int levels = 0;
  // The last value comes twice, because the end must be reported once and not again in each frame
  // that stays at 1.
  for (float progress : {0.1f, 0.3f, 0.5f, 0.9f, 1.0f, 1.0f}) {
    value->Value = progress;
    Frame();
    EXPECT_EQ(end.Ends, progress == 1);
  }
  for (auto& write : view.GetComponent<Animator>()->Writes())
    levels += write.Name == AnimatedResultView::LevelUpTrigger;
  // The count passes the limits 100 and 250. It ends in the level from 250 to 500, where 300 is 50
  // of 250, so the gain fills 0.2 and the base is empty.
  EXPECT_EQ(levels, 2);
  EXPECT_EQ(view.Bar->Bar->BaseValue, 0);
  EXPECT_FLOAT_EQ(view.Bar->Bar->GainValue, 0.2f);
  EXPECT_EQ(view.Bar->GainText->Content(), "+250");
}

TEST_F(CountUpTest, AmountsCountUp) {
  auto& end = Add<EndCounter>([](GameObject&, EndCounter&) {});
  auto& view = Add<AmountCountUp>([](GameObject& object, AmountCountUp& widget) {
    widget.Counter = object.AddComponent<DeltaCounterView>();
    widget.Counter->Label = object.Child("Number")->AddComponent<Text>();
    widget.PlusText = object.Child("Plus")->AddComponent<Text>();
  });
  view.Counter->SetValue(5000);
  view.Play(end, 100);
  view.GetComponent<AnimatedValue>()->Value = 0.25f;
  Frame();
  EXPECT_EQ(view.PlusText->Content(), "+25");
  // Base holds the part that is still to come: 100 - 25 = 75.
  EXPECT_EQ(view.Counter->Base, 75);
  EXPECT_EQ(end.Ends, 0);
  // An amount of zero has to end by itself, as the test does not move the animated value to 1. The
  // second frame shows that it ends just once.
  view.Play(end, 0);
  Frame();
  Frame();
  EXPECT_EQ(end.Ends, 1);
  EXPECT_EQ(view.PlusText->Content(), "");
}

}  // namespace
}  // namespace game
