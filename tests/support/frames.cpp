/*
 * Drives the runtime in steps of 2 ms and sleeps as long after each frame, which gives work on
 * other threads real time to finish.
 */
#include "support/frames.h"

#include <chrono>
#include <thread>

namespace test {

bool FramesUntil(platform::Runtime& runtime, const std::function<bool()>& condition) {
  constexpr std::chrono::milliseconds step(2);
  auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
  // The condition is tested before the clock, so one that already holds returns true without
  // running a frame.
  while (!condition()) {
    if (std::chrono::steady_clock::now() > end) return false;
    runtime.Frame(std::chrono::duration<float>(step).count());
    std::this_thread::sleep_for(step);
  }
  return true;
}

}  // namespace test
