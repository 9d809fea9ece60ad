#pragma once

#include "framework/component.h"
#include "ui/text/localization.h"

namespace platform {
class CanvasGroup;
class Text;
}  // namespace platform

namespace game {

/// Shows an amount, or a waiting text until the server has sent the amount.
class ColoredAmountLabel : public Behaviour, public IComponent {
 public:
  Ref<Text> Label;
  Color Colour = Color::White;
  Ref<GameObject> WaitingObject;
  Ref<CanvasGroup> Group;
  LocalizedKey Template{"store.youGet"};  // the text around the amount
  FIELDS(Behaviour, Label, Colour, WaitingObject, Group, Template)
  std::int64_t Value = 0;

  static Ref<ColoredAmountLabel> Build(GameObject& parent);  // adds a label with its own entity
  void SetValue(std::int64_t value);
  void SetWaiting() const;
};

}  // namespace game
