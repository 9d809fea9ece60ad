/*
 * Exercises the animated parts of the interface in one simulated world: clips, paired and stacked
 * bars, counters, a closing float, typed text and a ring. Each test builds its component inside
 * the callback of Add, starts it with a call and then advances the world by seconds or single
 * frames. What must happen at once is checked before time advances, what is animated afterwards.
 * Several tests interrupt a running animation, because the state left by the first one must not
 * leak into the next.
 */
#include "platform/animation/animator.h"
#include "support/menu_world.h"
#include "ui/gauges/moving_bars.h"
#include "ui/gauges/radial_progress_view.h"
#include "ui/looks/reveal_clip.h"
#include "ui/numbers/animated_float_text.h"
#include "ui/numbers/stepped_counter.h"
#include "ui/text/typewriter_text.h"

using namespace game;

namespace {

struct Tweens : testing::Test {
  // Makes a clip of 200 by 50 units around its centre; the expected rectangles are worked out from
  // this size.
  Ref<RectRevealClip> Clip(const std::string& name) {
    return world
        .Add(name,
             [](GameObject& object) {
               object.AddComponent<Image>();
               object.AddComponent<RectRevealClip>();
               object.GetComponent<RectTransform>()->SetSizeDelta({200, 50});
             })
        ->GetComponent<RectRevealClip>();
  }
  test::MenuWorld world;
};

}  // namespace

TEST_F(Tweens, AClipShowsThePartBetweenItsEnds) {
  auto clip = Clip("Bar");
  Ref<Image> inner = clip->GetGameObject()->Child("Icon")->AddComponent<Image>();
  clip->SetStart(0.25f);
  clip->SetEnd(0.75f);
  // The ends are shares of the width: 0.25 and 0.75 of 200 are 50 and 150 from the left edge,
  // which is -50 to 50 around the centre. The rectangle holds x, y, width and height.
  EXPECT_EQ(clip->GetComponent<CanvasRenderer>()->ClipRect(), Rect(-50, -25, 100, 50));
  // The clip reaches the children too, so an icon inside the bar is cut at the same place.
  EXPECT_EQ(inner->GetComponent<CanvasRenderer>()->ClipRect(), Rect(-50, -25, 100, 50));
  clip->Axis = RevealAxis::Vertical;
  // The rectangle has to be applied again after the axis is changed. Now the height is shared out:
  // half of 50 is 25, starting at -12.5, and the width is full again.
  clip->ApplyClip();
  EXPECT_EQ(clip->GetComponent<CanvasRenderer>()->ClipRect(), Rect(-100, -12.5f, 200, 25));
  // Ends beyond the range are limited to 0 and 1, so the whole area is shown.
  clip->SetStart(-1);
  clip->SetEnd(2);
  EXPECT_EQ(clip->GetComponent<CanvasRenderer>()->ClipRect(), Rect(-100, -25, 200, 50));
}

TEST_F(Tweens, APairIsSplitAtItsValue) {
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
  pair->AnimateTo(1);  // goes on from the target before, not from what is shown
  EXPECT_EQ(lower->GetEnd(), 0.5f);
  world.Run(0.3f);
  EXPECT_EQ(lower->GetEnd(), 1);
  // The upper clip begins where the lower one ends, here at the very top, which leaves nothing of
  // it to see.
  EXPECT_EQ(upper->GetStart(), 1);

  pair->AnimateTo(std::numeric_limits<float>::quiet_NaN());  // a share of nothing
  world.Run(0.3f);
  // NaN is treated as 0, and the next animation shows that nothing of it remains in the tween.
  EXPECT_EQ(lower->GetEnd(), 0);
  pair->AnimateTo(0.4f);
  world.Run(0.3f);
  EXPECT_EQ(lower->GetEnd(), 0.4f);

  pair->SetImmediate(1);
  pair->AnimateTo(0.001f);  // which the steps of a float miss
  world.Run(0.3f);
  // Setting a value directly must last: a leftover animation would pull the clip away from 0.4 in
  // the following run.
  pair->SetImmediate(0.4f);
  world.Run(0.1f);
  EXPECT_EQ(lower->GetEnd(), 0.4f) << "the way is over";

  pair->GetGameObject()->SetActive(false);
  pair->AnimateTo(0.8f);
  EXPECT_EQ(lower->GetEnd(), 0.4f);
  // Activation starts the remembered animation to 0.8 from 0, although the clip still showed 0.4 a
  // moment before.
  pair->GetGameObject()->SetActive(true);
  EXPECT_EQ(lower->GetEnd(), 0) << "plays from the start when it is shown";
  world.Run(0.3f);
  EXPECT_EQ(lower->GetEnd(), 0.8f);
}

TEST_F(Tweens, ABarShowsAGainOnTopOfAValue) {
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
  // The first fill starts empty, but the second starts at 0.4, the value where the gain begins,
  // and grows to 0.7.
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
  EXPECT_EQ(middle->GetStart(), 0.4f);
  EXPECT_EQ(middle->GetEnd(), 0.7f);
}

TEST_F(Tweens, ACounterNeverRunsTwiceAtOnce) {
  auto counter = world
                     .Add("Money",
                          [](GameObject& object) {
                            object.AddComponent<Animator>();
                            auto text = object.AddComponent<Text>();
                            object.AddComponent<SteppedCounterText>()->Text = text;
                          })
                     ->GetComponent<SteppedCounterText>();
  // Counts the animator writes made up to the moment of the call.
  auto triggers = [&] { return counter->GetComponent<Animator>()->Writes().size(); };
  counter->SetImmediate(500);
  counter->AnimateTo(0);  // all of it is spent
  world.Run(0.5f);
  EXPECT_LT(counter->Shown, 500);
  EXPECT_GT(counter->Shown, 0);
  // Interrupting the count from 500 to 0 first puts Shown on the old target, 0, and the new count
  // to 100 starts there.
  counter->AnimateTo(100);
  EXPECT_EQ(counter->Shown, 0) << "the running count ends at once";
  world.Run(3);
  EXPECT_EQ(counter->Shown, 100);
  // Two counts were started, yet a single write reached the animator.
  EXPECT_EQ(triggers(), 1u);

  // These amounts exceed 32 bits, so the counter has to calculate in a wider type.
  counter->AnimateTo(5'000'000'000'000);
  world.Run(0.1f);
  // Setting 7 stops the running count; otherwise the text would have moved on during the next
  // second.
  counter->SetImmediate(7);
  world.Run(1);
  EXPECT_EQ(counter->GetComponent<Text>()->Content(), "7");
  counter->AnimateTo(3'000'000'000'000);
  // The run time doesn't grow with the distance beyond bounds: even a count to three trillion is
  // over within 20 seconds, with its digits grouped in threes.
  world.Run(20);
  EXPECT_EQ(counter->GetComponent<Text>()->Content(), "3,000,000,000,000");
}

TEST_F(Tweens, AFloatClosesInOnItsTarget) {
  auto number = world
                    .Add("Level",
                         [](GameObject& object) {
                           auto text = object.AddComponent<Text>();
                           auto animated = object.AddComponent<AnimatedFloatText>();
                           animated->Text = text;
                           animated->Format = "{0:0.0}";
                         })
                    ->GetComponent<AnimatedFloatText>();
  number->SetTarget(2.5f);
  world.Run(0.1f);
  EXPECT_GT(number->Shown(), 0);
  EXPECT_LT(number->Shown(), 2.5f);
  world.Run(0.2f);
  // The format keeps one decimal, so the text reads 2.5 as soon as the number is close enough to
  // round to it.
  EXPECT_EQ(number->GetComponent<Text>()->Content(), "2.5");
}

TEST_F(Tweens, TextsAreTypedWithTheirMarkupAtOnce) {
  auto text = world
                  .Add("Hint",
                       [](GameObject& object) {
                         object.AddComponent<Text>();
                         object.AddComponent<TypewriterText>();
                       })
                  ->GetComponent<TypewriterText>();
  auto shown = [&] { return text->GetComponent<Text>()->Content(); };
  // The first letter takes two bytes in UTF-8 and must appear whole. The tag counts as one step,
  // so a half-written tag is never on screen here.
  text->SetText("ä<b>c");
  text->Restart();
  EXPECT_EQ(shown(), "ä");
  world.Frame();
  EXPECT_EQ(shown(), "ä<b>");
  world.Frame();
  EXPECT_EQ(shown(), "ä<b>c");
  // A "<" that no ">" follows is ordinary text and must not hold back or swallow the rest.
  text->SetText("1 < 2");
  text->Restart();
  world.Run(0.1f);
  EXPECT_EQ(shown(), "1 < 2");
  text->SetText("skipped");
  // Complete shows the whole text at once, without Restart and without a frame passing.
  text->Complete();
  EXPECT_EQ(shown(), "skipped");
}

TEST_F(Tweens, ARingPlaysItsRoundsInOrder) {
  auto ring = world
                  .Add("Ring",
                       [](GameObject& object) {
                         auto view = object.AddComponent<RadialProgressView>();
                         view->Fill1 = object.Child("1")->AddComponent<Image>();
                         view->Fill2 = object.Child("2")->AddComponent<Image>();
                         view->Fill1->SetFillAmount(0);
                         view->Fill2->SetFillAmount(0);
                         view->Hand1 = object.Child("Hand")->AddComponent<Image>();
                       })
                  ->GetComponent<RadialProgressView>();
  int completed = 0;
  ring->OnComplete = [&] { ++completed; };
  ring->SetFirstTarget(0.5f);
  ring->Target2 = 1.5f;  // as far as it goes
  ring->AddMark(0.25f, 0, 0);
  world.Run(0.25f);
  EXPECT_NEAR(ring->Fill1->FillAmount(), 0.25f, 0.01f);
  // A fill of 0.25 corresponds to a quarter turn of 360 degrees; the tolerance allows for the
  // length of the frames.
  EXPECT_NEAR(ring->Hand1->GetTransform()->LocalEulerAngles().Z, 90, 4);
  // Clearing the flag halts the ring where it is, and it stays halted until ScheduleUpdate is
  // called.
  ring->ClearFlag();
  world.Run(1);
  EXPECT_NEAR(ring->Fill1->FillAmount(), 0.25f, 0.01f);
  ring->ScheduleUpdate(0.5f);
  world.Run(2.5f);
  EXPECT_EQ(ring->Fill1->FillAmount(), 0.25f);
  EXPECT_EQ(ring->Fill2->FillAmount(), 0);
  // Completion is reported once for both rounds together, not once for each round.
  EXPECT_EQ(completed, 1);
}
