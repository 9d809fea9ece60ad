#pragma once

#include "platform/core/time.h"

namespace game {

/// Remembers the time of a click. A click can show a new control under the pointer. That control should ignore the
/// second half of a double click.
class FirstClick {
 public:
  static constexpr float DoubleClick = 0.3f;  // seconds
  void Happened() { time = platform::Time::UnscaledTime(); }
  bool MayBeDoubled() const { return platform::Time::UnscaledTime() < time + DoubleClick; }

 private:
  float time = -DoubleClick;
};

}  // namespace game
