#pragma once

#include "menus/settings/option_preferences.h"

namespace platform {
class Button;
}  // namespace platform

namespace game {

/// Names the option that the toggle or slider on the same object changes.
class OptionWidget : public Behaviour, public IComponent {
 public:
  PlayerOption Option = {};
  FIELDS(Behaviour, Option)
};

/// The page that contains the option widgets.
class OptionPage : public Behaviour, public IComponent {
 public:
  Ref<GameObject> MouseRow;  // shown while the mouse aims
  Ref<GameObject> UsualZoomRow, AimWithoutKeyRow;
  Ref<GameObject> HitMarksHint;           // shown while hit marks are off
  Ref<Button> SteeringReset, MouseReset;  // disabled while the options have their default values
  FIELDS(Behaviour, MouseRow, UsualZoomRow, AimWithoutKeyRow, HitMarksHint, SteeringReset, MouseReset)
};

void BuildGamePage(GameObject& page);

}  // namespace game
