#pragma once

namespace platform {

void RunAnimators();         // conditions, clip time, writes, then calls
void RunLegacyAnimations();  // their time passes

}  // namespace platform
