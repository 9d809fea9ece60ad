#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "platform/machine/cursor.h"

namespace game {

/// On the player's options: whether the mouse steers in battles. If so, the cursor is hidden and locked.
struct CursorLockSetting : PlainComponent {
  bool LockCursor = false;
  FIELDS(PlainComponent, LockCursor)
};
/// On the player's options while there is a vehicle: the state of the cursor, to restore it after a dialog.
struct StoredCursorState : PlainComponent {
  bool Visible = true;
  CursorLockMode LockState = CursorLockMode::None;
  FIELDS(PlainComponent, Visible, LockState)
};
/// On the player's vehicle.
struct CursorLockedMarker : PlainComponent {
  bool IsLocked = true;
  FIELDS(PlainComponent, IsLocked)
};

// To the options, from panels over the battle that need the pointer.
struct CursorNeededEvent : EcsEvent {};
struct CursorReturnedEvent : EcsEvent {};

/// On the chat of the battle while the player types in it.
struct ChatInputOpenMarker : PlainComponent {};

/// On the subject of an open BattleConfirmDialog.
struct DialogOpenMarker : PlainComponent {};

/// To the player's options, from panels that used the mouse: the mouse can steer again.
struct MouseLookResumeEvent : EcsEvent {};

}  // namespace game
