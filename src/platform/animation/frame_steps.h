#pragma once

namespace platform {

void RunAnimators();         // applies conditions, advances clips, writes values, then makes calls
void RunLegacyAnimations();  // advances their time

}  // namespace platform
