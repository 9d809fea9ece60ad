#pragma once

#include "framework/event.h"

namespace game {

// Sent by the buttons of the graphics page.
struct SettingsScreenApplyEvent : EcsEvent {};
struct SettingsScreenPushCurrentSelectionsEvent : EcsEvent {};  // restores the applied choices
struct SettingsScreenPushPresetSelectionsEvent : EcsEvent {};   // restores the choices that suit the device
struct FrameRateLimitResetEvent : EcsEvent {};

void BuildGraphicsPage(GameObject& page);

}  // namespace game
