/*
 * Keeps one shared flag that is set by one call and read and cleared by another.
 */
#include "ui/input/wheel_guard.h"

#include "platform/core/per_run.h"

namespace game {

static PerRun<bool> isSuppressed;

void WheelGuard::SuppressOnce() { isSuppressed = true; }
bool WheelGuard::TakeSuppressed() { return std::exchange(*isSuppressed, false); }

}  // namespace game
