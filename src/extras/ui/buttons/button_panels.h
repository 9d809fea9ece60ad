#pragma once

#include "framework/framework.h"

namespace platform {
class Button;
}  // namespace platform

namespace game {

/// A panel with two buttons for the same action.
class TwoButtonPanel : public Behaviour {
 public:
  Ref<Button> FirstButton, SecondButton;
  FIELDS(Behaviour, FirstButton, SecondButton)
  virtual void OnClick() = 0;
  void Awake() override;
};

/// A panel with three buttons that can be hidden and disabled.
class ButtonPairPanel : public Behaviour {
 public:
  Ref<GameObject> ButtonA, ButtonB, ButtonC;
  FIELDS(Behaviour, ButtonA, ButtonB, ButtonC)

  void SetButtons(bool a, bool b);
  void SetInteractable(bool value);  // applies to ButtonA and ButtonB
  void SetAVisible(bool value) { Offer(*ButtonA, value); }
  void SetCVisible(bool value) { Offer(*ButtonC, value); }
  bool IsAVisible() const { return ButtonA->ActiveSelf(); }
  bool IsCVisible() const { return ButtonC->ActiveSelf(); }

 private:
  static void Offer(GameObject& button, bool value);
};

}  // namespace game
