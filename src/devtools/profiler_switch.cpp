/*
 * Turns the profiler on if one argument equals the switch exactly; otherwise the profiler's
 * setting stays untouched.
 */
#include "devtools/profiler_switch.h"

#include "platform/core/profiler.h"
#include "platform/machine/application.h"

namespace game {

void ProfilerSwitch::Init() {
  const std::vector<std::string>& arguments = Application::Arguments();
  if (std::find(arguments.begin(), arguments.end(), Switch) != arguments.end()) Profiler::Enabled = true;
}

}  // namespace game
