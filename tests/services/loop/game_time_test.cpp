/*
 * Checks GameTime, which takes the present from the ITimeSource in the service registry and does
 * arithmetic on seconds, and the match timer that builds on it. The fixture registers the engine's
 * source for each test and resets the registry afterwards, because the registry is global.
 */
#include "services/loop/game_time.h"

#include <gtest/gtest.h>

#include "battle/hud/timers/remaining_time.h"
#include "platform/runtime/runtime.h"

using namespace game;

namespace {

class GameTimeTest : public testing::Test {
 protected:
  GameTimeTest() {
    ServiceRegistry::Reset();
    ServiceRegistry::Instance().Register<ITimeSource>(std::make_shared<EngineTimeSource>());
  }
  ~GameTimeTest() override { ServiceRegistry::Reset(); }
  Runtime runtime;
};

}  // namespace

TEST_F(GameTimeTest, IgnoresPausesAndTimeScale) {
  Time::SetTimeScale(0);
  runtime.Frame(2);
  EXPECT_EQ(GameTime::Now().Seconds, 2);
  EXPECT_EQ(Injected<ITimeSource>()->Time(), 0);
  ServiceRegistry::Reset();
  EXPECT_THROW(GameTime::Now(), NullReferenceError);
}

TEST_F(GameTimeTest, ProgressIsLimitedToZeroAndOne) {
  const GameTime one{1}, two{2}, three{3};
  EXPECT_EQ(GameTime{1.5f}.Progress(one, three), 0.25f);
  EXPECT_EQ(GameTime{9}.Progress(one, three), 1);
  EXPECT_EQ(one.Progress(two, three), 0);
  EXPECT_EQ(three.Progress(two, two), 1);  // an interval of length 0
  EXPECT_EQ(one.Progress(two, two), 0);
  // 0 / 0 is not a number, and the limits let it through. The two cases above divide a nonzero
  // number by 0, so their infinity ends at a limit.
  EXPECT_TRUE(std::isnan(two.Progress(two, two)));
  EXPECT_EQ(two.ProgressOver(one, 4), 0.25f);
  EXPECT_EQ(two.ProgressOver(one, -4), 0);
}

TEST_F(GameTimeTest, ConvertsToMillisecondsOfTheServer) {
  EXPECT_EQ(GameTime{1.0019f}.ToMilliseconds(0), 1001);  // truncated, not rounded
  // Half a millisecond below 0 is cut towards 0, while rounding down would give -1.
  EXPECT_EQ(GameTime{-0.0005f}.ToMilliseconds(0), 0);
  EXPECT_EQ(GameTime{2}.ToMilliseconds(1'600'000'000'000), 1'600'000'002'000);
  EXPECT_EQ(GameTime::SecondsBetween(1000, 0), -1);
  EXPECT_EQ(GameTime{1}.AddMilliseconds(250).Seconds, 1.25f);
}

TEST_F(GameTimeTest, NotANumberSortsFirstAndEqualsNothing) {
  const GameTime none{std::numeric_limits<float>::quiet_NaN()}, zero;
  EXPECT_FALSE(none == none);
  // The order differs from == here, because sorting needs a value to be equivalent to itself.
  EXPECT_EQ(none.CompareTo(none), 0);
  EXPECT_EQ(none.CompareTo(zero), -1);
  EXPECT_EQ(zero.CompareTo(none), 1);
}

TEST_F(GameTimeTest, CaptureRateSetsTheTimeOfAFrame) {
  auto& time = *Injected<ITimeSource>();
  Time::SetCaptureDeltaTime(0.4f);
  EXPECT_EQ(time.CaptureFramerate(), 2);  // 2.5 is rounded to the even number
  time.SetCaptureFramerate(50);
  EXPECT_EQ(Time::CaptureDeltaTime(), 0.02f);
  time.SetCaptureFramerate(0);
  EXPECT_EQ(Time::CaptureDeltaTime(), 0);
}

TEST_F(GameTimeTest, MatchClockSubtractsPauses) {
  runtime.Frame(100);
  TimerRecord timer{.PausedMs = 5000};
  const TimerStartRecord start{.StartedAt = GameTime{40}};
  EXPECT_EQ(RemainingTime::Compute(timer, {}, {300}), 300);  // the timer has not started
  // 100 - 40 - 5 seconds of pause = 55 elapsed, so 245 of 300 are left. Of 50 seconds, -5 would be
  // left, which is limited to 0.
  EXPECT_EQ(RemainingTime::Compute(timer, start, {300}), 245);
  EXPECT_EQ(RemainingTime::Compute(timer, start, {50}), 0);
  timer.StoppedAt = GameTime{60};
  // The stop replaces the present: 60 - 40 - 5 = 15, and later frames do not change it.
  EXPECT_EQ(RemainingTime::Elapsed(timer, start.StartedAt), 15);
  runtime.Frame(100);
  EXPECT_EQ(RemainingTime::Elapsed(timer, start.StartedAt), 15);
}
