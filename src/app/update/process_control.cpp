/*
 * Ends the process with code 0 through POSIX `_exit`, without running exit handlers or static
 * destructors.
 */
#include "app/update/process_control.h"

#include <unistd.h>

namespace game {

void ProcessControl::ForceExit() { _exit(0); }

}  // namespace game
