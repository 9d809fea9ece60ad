/*
 * Drives animated bars through simulated time and reads the clip ends or fill amounts they leave
 * behind. A test builds its clips or images, hands them to a tween component, gives it a target
 * and then runs the world, since the values move only as time passes. The checks right after a
 * call cover what changes at once, those after a run cover the final state.
 */
#include "ui/gauges/moving_bars.h"

#include "ui/reveal_clips.h"

namespace game {
namespace {

struct ValueTweens : RevealClips {};

TEST_F(ValueTweens, BothPartsOfABarMeetAtTheValue) {
  auto lower = Clip("Lower"), upper = Clip("Upper");
  auto pair = world
                  .Add("Pair",
                       [&](GameObject& object) {
                         auto tween = object.AddComponent<RevealPairTween>();
                         tween->Lower = lower;
                         tween->Upper = upper;
                       })
                  ->GetComponent<RevealPairTween>();
  pair->AnimateTo(0.5f);
  pair->AnimateTo(1);  // starts at 0.5, the previous target
  EXPECT_EQ(lower->GetEnd(), 0.5f);
  world.Run(0.3f);
  // The lower clip ends where the upper one starts, so the two leave neither a gap nor an overlap
  // at the value.
  EXPECT_EQ(lower->GetEnd(), 1);
  EXPECT_EQ(upper->GetStart(), 1);

  pair->AnimateTo(std::numeric_limits<float>::quiet_NaN());  // counts as 0
  world.Run(0.3f);
  EXPECT_EQ(lower->GetEnd(), 0);
  // A NaN kept as the starting point would spread into every later step, so a second animation has
  // to arrive at exactly 0.4.
  pair->AnimateTo(0.4f);
  world.Run(0.3f);
  EXPECT_EQ(lower->GetEnd(), 0.4f);

  pair->SetImmediate(1);
  pair->AnimateTo(0.001f);  // rounding errors of the steps must not matter
  world.Run(0.3f);
  // An animation still closing in on 0.001 would overwrite this 0.4 during the next run.
  pair->SetImmediate(0.4f);
  world.Run(0.1f);
  EXPECT_EQ(lower->GetEnd(), 0.4f) << "the animation has ended";

  pair->GetGameObject()->SetActive(false);
  pair->AnimateTo(0.8f);
  // While the object is inactive the target is only remembered and the clip keeps its 0.4.
  EXPECT_EQ(lower->GetEnd(), 0.4f);
  pair->GetGameObject()->SetActive(true);
  EXPECT_EQ(lower->GetEnd(), 0) << "the animation restarts when the bar is shown";
  world.Run(0.3f);
  EXPECT_EQ(lower->GetEnd(), 0.8f);
}

TEST_F(ValueTweens, ABarShowsAGainOnTopOfAValue) {
  Ref<Image> first, second;
  auto bar = world
                 .Add("Bar",
                      [&](GameObject& object) {
                        auto tween = object.AddComponent<DualFillBar>();
                        first = tween->FirstFill = object.Child("First")->AddComponent<Image>();
                        second = tween->SecondFill = object.Child("Second")->AddComponent<Image>();
                      })
                 ->GetComponent<DualFillBar>();
  bar->AnimateTo(0.4f, 0.7f);
  EXPECT_EQ(first->FillAmount(), 0);
  EXPECT_EQ(second->FillAmount(), 0.4f) << "the gain grows from the value";
  world.Run(0.2f);
  EXPECT_EQ(first->FillAmount(), 0.4f);
  EXPECT_EQ(second->FillAmount(), 0.7f);

  auto primary = Clip("Primary"), middle = Clip("Secondary");
  auto clipped = world
                     .Add("Clipped",
                          [&](GameObject& object) {
                            auto tween = object.AddComponent<RevealBar>();
                            tween->Primary = primary;
                            tween->Secondary = middle;
                          })
                     ->GetComponent<RevealBar>();
  clipped->AnimateTo(0.4f, 0.7f);
  world.Run(0.2f);
  EXPECT_EQ(primary->GetEnd(), 0.4f);
  // The second value is a position, not a length: the gain covers 0.4 to 0.7, which is 0.3 of the
  // bar.
  EXPECT_EQ(middle->GetStart(), 0.4f);
  EXPECT_EQ(middle->GetEnd(), 0.7f);
}

}  // namespace
}  // namespace game
