#pragma once

#include <functional>

#include "platform/runtime/runtime.h"

namespace test {

/// Steps frames in real time until something from outside has come in; false after ten seconds.
bool FramesUntil(platform::Runtime& runtime, const std::function<bool()>& condition);

}  // namespace test
