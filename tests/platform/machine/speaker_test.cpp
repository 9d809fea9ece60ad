/*
 * Checks that a speaker fetches samples while it exists, and that a game without sound goes on.
 * SDL takes its driver from the environment, so each test sets the variable before it builds the
 * Speaker. Await then updates the speaker until the expected effect shows.
 */
#include "platform/machine/speaker.h"

#include <gtest/gtest.h>

#include <atomic>
#include <cstdlib>
#include <thread>

#include "platform/core/debug.h"
#include "platform/core/testing.h"
#include "platform/runtime/runtime.h"

using namespace platform;

namespace {

/// Updates the speaker until the condition is true, for at most three seconds.
bool Await(Speaker& speaker, const std::function<bool()>& condition) {
  for (int i = 0; i < 300 && !condition(); ++i) {
    speaker.Update();
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
  return condition();
}

}  // namespace

TEST(Speaker, RequestsTheSamplesThatItPlays) {
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  // Atomic, because the samples can be requested on a thread of the audio system.
  std::atomic<int> pairs = 0;
  {
    // Two floats, one for each channel, make a pair.
    Speaker speaker([&](std::span<float> samples) { pairs += static_cast<int>(samples.size() / 2); });
    EXPECT_TRUE(Await(speaker, [&] { return pairs >= 4096; }));
    EXPECT_TRUE(speaker.IsPlaying());
  }
  const int before = pairs;
  std::this_thread::sleep_for(std::chrono::milliseconds(50));
  EXPECT_EQ(pairs, before) << "a destroyed speaker requests no samples";
}

TEST(Speaker, AMissingSpeakerIsReportedOnce) {
  Runtime runtime;
  setenv("SDL_AUDIODRIVER", "no such driver", 1);
  // Without a driver nothing may ask for samples, so any call fails the test.
  Speaker speaker([](std::span<float>) { ADD_FAILURE(); });
  // Only lines added from here on count, and twenty more updates must not repeat the report.
  const std::size_t lines = LogLines().size();
  EXPECT_TRUE(Await(speaker, [&] { return LogLines().size() > lines; }));
  for (int i = 0; i < 20; ++i) speaker.Update();
  EXPECT_EQ(LogLines().size(), lines + 1);
  EXPECT_FALSE(speaker.IsPlaying());
}
