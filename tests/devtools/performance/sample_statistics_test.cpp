/*
 * Checks the arithmetic of the sample collections and the events that feed the latency figures.
 * The collections are filled by hand, and the expected numbers pin down their rounding, limits and
 * results without samples. The last test runs a world with the latency system and follows its
 * probes from the start of a session to its end.
 */
#include "devtools/performance/sample_statistics.h"

#include <gmock/gmock.h>

#include "devtools/performance/latency_probe.h"
#include "devtools/tools_world.h"
#include "model/session.h"
#include "services/loop/game_time.h"

namespace game {
namespace {

TEST(ValueHistogram, StatisticsMatchTheSamples) {
  ValueHistogram values(100);
  const auto figures = [](const ValueHistogram& of) { return std::tuple(of.Mode(), of.Mean(), of.StdDev()); };
  values.AddWeighted(5, 0);
  EXPECT_EQ(figures(values), std::tuple(-1, -1.0f, -1.0f));
  values.AddWeighted(2, 3);
  values.AddWeighted(1, 3);
  // Values 1 and 2 tie, and the smaller is the mode. The deviation of 0.5 loses its fraction.
  EXPECT_EQ(figures(values), std::tuple(1, 1.5f, 0.0f));
  const ValueHistogram before = values.Clone();
  values.AddWeighted(250, 4);
  // 250 lands in the last bucket, 99, so the mean is (6 + 3 + 396) / 10 = 40.5; the deviation of
  // about 47.8 is cut to 47.
  EXPECT_EQ(figures(values), std::tuple(99, 40.5f, 47.0f));
  EXPECT_EQ(before.Count(), 6);
  EXPECT_THROW(values.Add(-1), IndexError);
}

TEST(WindowedStats, RemembersTheBestAndTheWorstWindow) {
  test::BattleWorld world;
  WindowedStats stats(100, 2);
  stats.Add(100);
  // A sample equal to the limit counts as over it and stays out of the mean.
  EXPECT_EQ(std::tuple(stats.OverLimitCount(), stats.RoundedMean()), std::tuple(1, -1));
  EXPECT_EQ(stats.MinWindowMean(), std::numeric_limits<int>::max());
  stats.Add(16);
  world.Frame(1.9f);
  stats.Add(17);
  EXPECT_EQ(stats.RoundedMean(), 16) << "halves are rounded to the even neighbour";
  world.Frame(0.2f);
  stats.Add(40);
  stats.Add(43);
  EXPECT_EQ(std::tuple(stats.MinWindowMean(), stats.MaxWindowMean()), std::tuple(16, 41));
}

TEST(LatencySamples, TheMedianCountsEachValueOnce) {
  LatencySamples samples;
  EXPECT_EQ(std::tuple(samples.Mean(), samples.Median()), std::tuple(0, 0));
  for (auto [value, isNew] : {std::pair(10, true), {10, false}, {10, false}, {40, true}}) {
    EXPECT_EQ(samples.Add(value), isNew);
  }
  // The mean is 70 / 4 cut to 17, while the median looks at 10 and 40 only and takes the upper
  // one.
  EXPECT_EQ(std::tuple(samples.Mean(), samples.Median()), std::tuple(17, 40));
}

TEST(LatencyProbe, RoundTripsAreMeasuredDuringTheSession) {
  test::ToolsWorld world{"LatencyProbeSystem"};
  const auto& probes = world.Watch("LatencyProbeEvent");
  IEntity& session = world.Entity();
  session.AddComponentOf<SessionComponent>();
  world.Run(10.5f);
  EXPECT_EQ(probes.size(), 1u);
  world.Engine().ScheduleEventOfType<LatencyTickEvent>(session);
  EXPECT_EQ(probes.size(), 1u) << "the next measurement is not due yet";
  world.Run(10);
  EXPECT_EQ(probes.size(), 2u);

  for (float ago : {0.25f, 12.0f, -1.0f}) {
    LatencyEchoEvent echo;
    echo.SentTime = GameTime::Now().Seconds - ago;
    session.ScheduleEvent(echo);
  }
  // Milliseconds are kept in ascending order and limited to 0 and 10000.
  EXPECT_THAT(session.GetComponentOf<LatencyStats>().Distinct, testing::ElementsAre(0, 250, 10000));

  session.RemoveComponentOf<SessionComponent>();
  EXPECT_FALSE(session.HasComponentOf<LatencyStats>());
  // The list behind probes now records ticks, so an unchanged size shows that they have stopped
  // too.
  world.Watch("LatencyTickEvent");
  world.Run(11);
  EXPECT_EQ(probes.size(), 2u);
}

}  // namespace
}  // namespace game
