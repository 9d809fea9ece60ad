#pragma once

#include "framework/event.h"

namespace game {

// The buttons of the graphics page.
struct SettingsScreenApplyEvent : EcsEvent {};
struct SettingsScreenPushCurrentSelectionsEvent : EcsEvent {};  // back to what is applied
struct SettingsScreenPushPresetSelectionsEvent : EcsEvent {};   // back to what suits the device
struct FrameRateLimitResetEvent : EcsEvent {};

void BuildGraphicsPage(GameObject& page);

}  // namespace game
