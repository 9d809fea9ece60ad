#pragma once

#include <functional>

#include "platform/runtime/runtime.h"

namespace test {

/// Runs frames in real time until the condition is true. Returns false after ten seconds.
bool FramesUntil(platform::Runtime& runtime, const std::function<bool()>& condition);

}  // namespace test
