#pragma once

#include "framework/component.h"

namespace game {

/// Shows one of two objects.
class TwoStatePanel : public Behaviour, public IComponent {
 public:
  Ref<Component> Extra;  // visible together with `StateB`
  Ref<GameObject> StateA, StateB;
  FIELDS(Behaviour, Extra, StateA, StateB)

  void ShowStateA() { Show(false); }
  void ShowStateB() { Show(true); }

 private:
  void Show(bool isSecond);
};

}  // namespace game
