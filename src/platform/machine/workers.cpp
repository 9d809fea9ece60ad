#include "platform/machine/workers.h"

#include <algorithm>
#include <atomic>
#include <thread>
#include <vector>

namespace platform {

void Workers::ForEach(int count, const std::function<void(int)>& work) {
  // Leaves one processor to the game.
  static const int most = std::max(static_cast<int>(std::thread::hardware_concurrency()) - 1, 1);
  std::atomic<int> next = 0;
  auto takeTurns = [&] {
    for (int i = next++; i < count; i = next++) work(i);
  };
  std::vector<std::future<void>> others;  // each one waits for its thread when it is destroyed
  for (int i = 1; i < std::min(count, most); ++i) others.push_back(std::async(std::launch::async, takeTurns));
  takeTurns();
  for (auto& other : others) other.get();
}

std::future<void> Workers::Begin(std::function<void()> work) { return std::async(std::launch::async, std::move(work)); }

}  // namespace platform
