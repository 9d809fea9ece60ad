#pragma once

#include "framework/component.h"
#include "platform/core/behaviour.h"

namespace platform {
class Selectable;
}

namespace game {

/// A panel that takes the keyboard while its animator shows it.
class AnimatedFocusPanel : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view PulseTrigger = "Pulse";

  Ref<Selectable> CloseFocus, OpenFocus;  // each may be none
  FIELDS(Behaviour, CloseFocus, OpenFocus)
  bool Dismissable = false;  // any click or key closes it

  void Show() { Switch(true, OpenFocus); }
  virtual void Hide() { Switch(false, CloseFocus); }
  void Pulse();

 private:
  void Switch(bool shown, const Ref<Selectable>& focus);
  static Routine FocusWhenShown(Ref<Selectable> control);

  Coroutine focusing;
};

}  // namespace game
