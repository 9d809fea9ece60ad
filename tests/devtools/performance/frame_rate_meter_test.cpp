/*
 * Checks the frame rate text and colour, the key that hides the meter, and the smoothed frame
 * time. The first test sets the meter's fields directly; the others drive whole frames through the
 * runtime and read the draw log or the smoother's result.
 */
#include "devtools/performance/frame_rate_meter.h"

#include <gtest/gtest.h>

#include "platform/graphics/draw_log.h"
#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"

namespace game {
namespace {

TEST(FrameRateMeter, ShowsTheAverageWithAColour) {
  Runtime runtime;
  const auto meter = GameObject::Create("Meter")->AddComponent<FrameRateMeter>();
  // The average is Accumulated / Frames, so 60 / 2 gives 30. Decimals outside the usable range are
  // limited: -3 acts as 0 and 15 as 10.
  for (auto [rate, decimals, text, color] : std::initializer_list<std::tuple<float, int, std::string, Color>>{
           {30, -3, "30 FPS", Color::Green},
           {29.9f, 1, "29.9 FPS", Color::Red},
           {10, 15, "10.0000000000 FPS", Color::Yellow}}) {
    meter->Accumulated = 2 * rate;
    meter->Frames = 2;
    meter->Decimals = decimals;
    meter->UpdateText();
    EXPECT_EQ(meter->Text, text);
    EXPECT_EQ(meter->TextColor, color);
  }
}

TEST(FrameRateMeter, ItsKeyHidesTheMeter) {
  Runtime runtime;
  GameObject::Create("Meter")->AddComponent<FrameRateMeter>();
  Time::SetTimeScale(0);
  runtime.Frame(0.05f);
  Time::SetTimeScale(0.5f);
  runtime.Advance(1.2f, 0.05f);
  ASSERT_FALSE(DrawLog::Records().empty());
  // Frames of 0.05 s are 20 per second, whatever the time scale.
  EXPECT_EQ(DrawLog::Records().back().Label, "20.0 FPS");
  EXPECT_EQ(DrawLog::Records().back().Color, Color::Red);
  Tap(KeyCode::F8);
  runtime.Advance(0.1f, 0.05f);
  EXPECT_TRUE(DrawLog::Records().empty());
}

TEST(FrameTimeSmoother, IgnoresHitchesAndDoesNotAverageShortFrames) {
  Runtime runtime;
  const auto after = [&](float seconds) { return runtime.Frame(seconds), FrameTimeSmoother::SmoothedDeltaTime(); };
  EXPECT_FLOAT_EQ(after(0.02f), 0.02f);
  EXPECT_FLOAT_EQ(after(0.02f), 0.019f) << "the window still holds its first samples";
  EXPECT_FLOAT_EQ(FrameTimeSmoother::SmoothedDeltaTime(), 0.019f);
  // Each tenth frame lasts 0.3 s, yet the result must stay near 0.02.
  for (int i = 0; i < 150; ++i) after(i % 10 == 0 ? 0.3f : 0.02f);
  EXPECT_NEAR(after(0.3f), 0.02f, 1e-5);
  EXPECT_FLOAT_EQ(after(0.008f), 0.008f);
}

}  // namespace
}  // namespace game
