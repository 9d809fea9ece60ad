#pragma once

#include "framework/component.h"
#include "framework/event.h"

namespace platform {
class Animator;
}

namespace game {

class DialogPopup;

struct HistoryClearedEvent : EcsEvent {};
struct MenuPointerEvent : EcsEvent {};  // to the menu: a mouse button was pressed outside of any open popup
struct ScreenReopenedEvent : EcsEvent {};

/// The animators that pause while a dialog is open.
class BackgroundAnimators : public Behaviour, public IComponent {
 public:
  std::vector<Ref<Animator>> Animators;
  FIELDS(Behaviour, Animators)
};

/// On a panel with a button that opens a dialog.
class DialogOpener : public Behaviour {
 public:
  Ref<DialogPopup> Dialog;  // optional; default is the dialog on the same object
  FIELDS(Behaviour, Dialog)
  Ref<DialogPopup> GetDialog() const;
};
class MenuDialogOpener : public DialogOpener, public IComponent {
 public:
  FIELDS(DialogOpener)
};
class SignOutDialogOpener : public DialogOpener, public IComponent {
 public:
  FIELDS(DialogOpener)
};
/// On the dialog that asks whether the player wants to sign out.
class SignOutDialog : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
};

// Sent by buttons to the entity of their panel.
struct ScreenHotkeyShowItemAgainEvent : EcsEvent {};
struct ScreenHotkeyShowDialogEvent : EcsEvent {};
struct ScreenHotkeyConfirmResolutionEvent : EcsEvent {};
struct ScreenHotkeyQuitEvent : EcsEvent {};
struct SignOutShowDialogEvent : EcsEvent {};

}  // namespace game
