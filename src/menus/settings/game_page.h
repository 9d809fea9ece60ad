#pragma once

#include "menus/settings/option_preferences.h"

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
  Ref<GameObject> HitMarksHint;  // shown while that option is off
  FIELDS(Behaviour, MouseRow, OptionCRow, OptionDRow, HitMarksHint)
};

void BuildGamePage(GameObject& page);

}  // namespace game
