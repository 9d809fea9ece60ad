#include "platform/machine/workers.h"

#include <algorithm>
#include <atomic>
#include <thread>
#include <vector>

namespace platform {

void RunOnWorkers(int count, const std::function<void(int)>& job) {
  constexpr int most = 4;  // the machine has other work, too
  std::atomic<int> next = 0;
  auto work = [&] {
    for (int number; (number = next++) < count;) job(number);
  };
  int processors = static_cast<int>(std::thread::hardware_concurrency());
  std::vector<std::jthread> helpers;
  for (int i = 1; i < std::min({processors, count, most}); ++i) helpers.emplace_back(work);
  work();
}

}  // namespace platform
