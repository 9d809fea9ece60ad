#pragma once

#include "framework/framework.h"

namespace game {

/// The mouse wheel turns only one of the things under the pointer: whoever takes a notch leaves the next look of the
/// others without it.
struct WheelGuard {
  static void SuppressOnce();
  static bool TakeSuppressed();  // clears it
};

}  // namespace game
