#pragma once

#include "menus/settings/option_preferences.h"

namespace platform {
class Button;
}  // namespace platform

namespace game {

/// Says which option the toggle or slider on its object stands for.
class OptionWidget : public Behaviour, public IComponent {
 public:
  PlayerOption Option = {};
  FIELDS(Behaviour, Option)
};

/// The page with these widgets.
class OptionPage : public Behaviour, public IComponent {
 public:
  Ref<GameObject> MouseRow;  // shown while the mouse aims
  Ref<GameObject> OptionCRow, OptionDRow;
  Ref<GameObject> HitMarksHint;           // shown while that option is off
  Ref<Button> SteeringReset, MouseReset;  // off while they would change nothing
  FIELDS(Behaviour, MouseRow, OptionCRow, OptionDRow, HitMarksHint, SteeringReset, MouseReset)
};

void BuildGamePage(GameObject& page);

}  // namespace game
