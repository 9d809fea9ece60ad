/*
 * Holds one static flag and hands it out by reference, so callers can both read and change it.
 */
#include "net/client_settings_step.h"

#include "framework/framework.h"

namespace game {

bool& ClientSettingsStep::SkipDownload() {
  static PerRun<bool> skip;
  return skip;
}

}  // namespace game
