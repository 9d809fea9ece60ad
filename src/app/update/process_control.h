#pragma once

namespace game {

struct ProcessControl {
  static constexpr bool CanForceExit = true;
  [[noreturn]] static void ForceExit();  // at once: nothing is torn down
};

}  // namespace game
