#pragma once

#include "framework/framework.h"

namespace game {

/// Prevents two views under the pointer from handling the same notch of the mouse wheel. The first view calls
/// `SuppressOnce`; the other view then ignores the notch.
struct WheelGuard {
  static void SuppressOnce();
  static bool TakeSuppressed();  // returns whether a notch is suppressed, and ends the suppression
};

}  // namespace game
