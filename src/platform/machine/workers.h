#pragma once

#include <functional>
#include <future>

namespace platform {

/// Work that several processors share. It sees plain values only: the game itself has one thread.
struct Workers {
  /// Calls `work` with 0 to count - 1, each once, in any order, and returns when all are done.
  static void ForEach(int count, const std::function<void(int)>& work);
  /// Does it beside the game, which waits where it lets go of the result.
  static std::future<void> Begin(std::function<void()> work);
};

}  // namespace platform
