#pragma once

#include "framework/event.h"

namespace game {

// Sent by buttons to the entity of their panel.
struct ScreenHotkeyResetHistoryEvent : EcsEvent {};  // clears the histories of the menu and of the panel
struct ReopenRequestEvent : EcsEvent {};             // opens the current screen again
struct ScreenHotkeyForwardEvent : EcsEvent {};       // the panel's entity gets a MenuFollowUpEvent

struct MenuFollowUpEvent : EcsEvent {};

}  // namespace game
