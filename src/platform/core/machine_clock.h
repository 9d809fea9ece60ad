#pragma once

namespace platform {

/// A clock that also runs while the machine sleeps. Changing the machine's date does not affect it.
struct MachineClock {
  static double Seconds();  // since the machine was started
};

}  // namespace platform
