#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "platform/machine/cursor.h"

namespace game {

/// Of the person's options: the mouse steers in battle, so the cursor is hidden and held.
struct CursorLockSetting : PlainComponent {
  bool LockCursor = false;
  FIELDS(PlainComponent, LockCursor)
};
/// Beside it while the person has a vehicle: the cursor as battle and toggle key left it.
struct StoredCursorState : PlainComponent {
  bool Visible = true;
  CursorLockMode LockState = CursorLockMode::None;
  FIELDS(PlainComponent, Visible, LockState)
};
/// On the vehicle.
struct CursorLockedMarker : PlainComponent {
  bool IsLocked = true;
  FIELDS(PlainComponent, IsLocked)
};

// To the options, from panels over the battle that need the pointer.
struct CursorNeededEvent : EcsEvent {};
struct CursorReturnedEvent : EcsEvent {};

/// Keys and pointer write into the battle's chat.
struct ChatInputOpenMarker : PlainComponent {};

/// The mouse may steer again. To the person's options, from panels that took it away.
struct MouseLookResumeEvent : EcsEvent {};

}  // namespace game
