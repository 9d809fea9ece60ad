#pragma once

#include <functional>
#include <future>

namespace platform {

/// Runs work on several processors. The work may only use plain values, because the game itself has one thread.
struct Workers {
  /// Calls `work` once with each number from 0 to count - 1, in any order. Returns when all calls have ended.
  static void ForEach(int count, const std::function<void(int)>& work);
  /// Runs `work` in another thread. Destroying the result waits for the end of the work.
  static std::future<void> Begin(std::function<void()> work);
};

}  // namespace platform
