#pragma once

#include <functional>

namespace platform {

/// Runs a job for each number from 0 to `count` - 1 on several processors, and returns when all are done. Jobs see
/// plain values only, each writes its own, and none throws.
void RunOnWorkers(int count, const std::function<void(int)>& job);

}  // namespace platform
