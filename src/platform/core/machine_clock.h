#pragma once

namespace platform {

/// Counts on while the machine sleeps, and never jumps with the calendar.
struct MachineClock {
  static double Seconds();  // since the machine was started
};

}  // namespace platform
