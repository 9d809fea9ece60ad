#pragma once

#include "framework/component.h"
#include "framework/event.h"

namespace game {

// The small options of the player, on the entity of the options. They are kept in the preferences.

/// A stored option, and its value until the player changes it.
template <class T>
struct PrefOption {
  std::string_view Key;
  T Default;
};

struct ToggleOptionComponent : PlainComponent {
  bool IsOn = false;
  FIELDS(PlainComponent, IsOn)
};
struct ToggleOptionA : ToggleOptionComponent {  // marks of hits
  static constexpr PrefOption<int> Option{"options.hitMarks", 1};
};
struct ToggleOptionB : ToggleOptionComponent {  // numbers of damage
  static constexpr PrefOption<int> Option{"options.floatingNumbers", 1};
};
struct ToggleOptionC : ToggleOptionComponent {  // the camera shakes
  static constexpr PrefOption<int> Option{"options.cameraShake", 1};
};

struct ToggleGroupComponent : PlainComponent {
  static constexpr PrefOption<int> OptionAKey{"options.invertTurnInReverse", 0}, OptionBKey{"options.lockCursor", 1};
  static constexpr PrefOption<int> OptionCKey{"options.usualZoom", 1}, OptionDKey{"options.aimWithoutKey", 1};

  bool OptionA = false;  // turning is the other way round in reverse
  bool OptionB = false;  // the cursor is locked in battle
  bool OptionC = false;  // the wheel zooms the usual way
  bool OptionD = false;  // the mouse aims without a key being held
  FIELDS(PlainComponent, OptionA, OptionB, OptionC, OptionD)
};
/// Whether the last two of them exist for this player.
struct ToggleAvailabilityComponent : PlainComponent {
  bool AllowC = false, AllowD = false;
  FIELDS(PlainComponent, AllowC, AllowD)
};

/// The mouse.
struct ToggleSliderComponent : PlainComponent {
  static constexpr PrefOption<int> ToggleAKey{"options.mouseAim", 1}, ToggleBKey{"options.invertMouse", 0};
  static constexpr PrefOption<float> LevelKey{"options.mouseSensitivity", 0.5f};

  bool ToggleA = false, ToggleB = false;  // it aims; up is down
  float Level = 0;                        // its sensitivity
  FIELDS(PlainComponent, ToggleA, ToggleB, Level)
};

// Buttons.
struct ToggleGroupResetEvent : EcsEvent {};
struct ToggleSliderResetEvent : EcsEvent {};

}  // namespace game
