/*
 * Starts a countdown bar from moments in the past and checks that it picks up in the middle or has
 * already ended. Separate objects stand for running, stopped and finished, and the bar switches
 * between them.
 */
#include "ui/gauges/countdown_bar.h"

#include "support/menu_world.h"

namespace game {
namespace {

struct CountdownBars : testing::Test {
  test::MenuWorld world;
};

TEST_F(CountdownBars, ACountdownThatStartedEarlierContinues) {
  auto bar = world
                 .Add("Countdown",
                      [](GameObject& object) {
                        auto countdown = object.AddComponent<CountdownBar>();
                        countdown->Slider = object.Child("Slider")->AddComponent<Slider>();
                        countdown->RunningObject = object.Child("Running");
                        countdown->StoppedObject = object.Child("Stopped");
                        countdown->FinishedObject = object.Child("Finished");
                      })
                 ->GetComponent<CountdownBar>();
  bar->StartFrom(WallClock::Local() - 46'000'000);
  EXPECT_EQ(bar->Elapsed(), 4);
  // The values fit a length of 10 seconds: after 4 of them 6 / 10 is left, and another 6.1 pass
  // the end.
  EXPECT_FLOAT_EQ(bar->Slider->Value(), 0.6f);
  EXPECT_TRUE(bar->RunningObject->ActiveSelf());
  world.Run(6.1f);
  EXPECT_TRUE(bar->StoppedObject->ActiveSelf());
  EXPECT_EQ(bar->Slider->Value(), 1);
  // This start lies so far back that the countdown is over at once and never shows as running.
  bar->StartFrom(WallClock::Local() - 120'000'000);
  EXPECT_FALSE(bar->RunningObject->ActiveSelf());
  bar->Finish(true);
  EXPECT_FALSE(bar->StoppedObject->ActiveSelf());
  EXPECT_TRUE(bar->FinishedObject->ActiveSelf());
}

}  // namespace
}  // namespace game
