/*
 * Checks how a duration in seconds becomes text, first through direct calls and then on an entity
 * whose countdown label is rebuilt as frames run.
 */
#include "extras/ui/text/duration_text.h"

#include <gtest/gtest.h>

#include "support/battle_world.h"

using namespace game;
using test::BattleWorld;

TEST(DurationText, ACountdownShowsMinutesAndSeconds) {
  BattleWorld world;
  DurationText text;
  // Minutes are not carried into hours: 3725 is 62 * 60 + 5. Fractions are dropped, so 59.9 stays
  // at 59.
  for (auto [seconds, expected] : std::initializer_list<std::pair<float, const char*>>{
           {59.9f, "59 s"}, {60, "1 min. 00 s"}, {754, "12 min. 34 s"}, {3725, "62 min. 05 s"}, {0, "00 s"}}) {
    EXPECT_EQ(text.Format(seconds), expected);
  }
  IEntity& label = world.Engine().CreateEntity("Thing");
  label.AddComponentOf<DurationText>();
  label.AddComponentOf<CountdownFormat>([](auto& format) { format.Format = "Starts in {0}"; });
  label.AddComponentOf<CountdownEnd>([](auto& timer) { timer.End = GameTime::Now() + 1.5f; });
  world.Frame();
  EXPECT_EQ(label.GetComponentOf<CountdownResult>().Text, "Starts in 01 s");
  world.Run(3);
  EXPECT_EQ(label.GetComponentOf<CountdownResult>().Text, "Starts in 00 s");
  // A format that cannot be filled in falls back to the bare duration.
  label.GetComponentOf<CountdownFormat>().Format = "{1}";  // an invalid format from the server
  world.Frame();
  EXPECT_EQ(label.GetComponentOf<CountdownResult>().Text, "00 s");
}
