#pragma once

#include "framework/framework.h"

namespace game {

struct ProfilerSwitch {
  static constexpr std::string_view Switch = "-profiler";
  static void Init();  // measures from now on when the program was started with the switch
};

}  // namespace game
