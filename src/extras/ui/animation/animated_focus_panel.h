#pragma once

#include "framework/component.h"
#include "platform/core/behaviour.h"

namespace platform {
class Selectable;
}

namespace game {

/// Shows and hides a panel with its animator. `OpenFocus` is selected when the panel appears.
class AnimatedFocusPanel : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view PulseTrigger = "Pulse";

  Ref<Selectable> CloseFocus, OpenFocus;  // optional; selected when the panel closes or opens
  FIELDS(Behaviour, CloseFocus, OpenFocus)
  bool Dismissable = false;  // if true, PanelDismissInput can close the panel

  void Show() { Switch(true, OpenFocus); }
  virtual void Hide() { Switch(false, CloseFocus); }
  void Pulse();

 private:
  void Switch(bool shown, const Ref<Selectable>& focus);
  static Routine FocusWhenShown(Ref<Selectable> control);

  Coroutine focusing;
};

}  // namespace game
