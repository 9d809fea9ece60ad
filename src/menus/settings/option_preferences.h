#pragma once

#include "framework/component.h"
#include "framework/event.h"

namespace game {

// The player's options for the game. They are on the options entity, and are stored in the preferences.

/// The key of a stored option, and its default value.
template <class T>
struct PrefOption {
  std::string_view Key;
  T Default;
};

struct ToggleOptionComponent : PlainComponent {
  bool IsOn = false;
  FIELDS(PlainComponent, IsOn)
};
struct HitMarksOption : ToggleOptionComponent {
  static constexpr PrefOption<int> Option{"options.hitMarks", 1};
};
struct FloatingNumbersOption : ToggleOptionComponent {
  static constexpr PrefOption<int> Option{"options.floatingNumbers", 1};
};
struct CameraShakeOption : ToggleOptionComponent {
  static constexpr PrefOption<int> Option{"options.cameraShake", 1};
};

struct ToggleGroupComponent : PlainComponent {
  static constexpr PrefOption<int> OptionAKey{"options.invertTurnInReverse", 0}, OptionBKey{"options.lockCursor", 1};
  static constexpr PrefOption<int> OptionCKey{"options.usualZoom", 1}, OptionDKey{"options.aimWithoutKey", 1};

  bool OptionA = false;  // steering is inverted in reverse
  bool OptionB = false;  // the cursor is locked in battle
  bool OptionC = false;  // the mouse wheel zooms in the usual direction
  bool OptionD = false;  // the mouse aims without a held key
  FIELDS(PlainComponent, OptionA, OptionB, OptionC, OptionD)
};
/// Whether the player may use `OptionC` and `OptionD` of the `ToggleGroupComponent`.
struct ToggleAvailabilityComponent : PlainComponent {
  bool AllowC = false, AllowD = false;
  FIELDS(PlainComponent, AllowC, AllowD)
};

/// Options for the mouse.
struct ToggleSliderComponent : PlainComponent {
  static constexpr PrefOption<int> ToggleAKey{"options.mouseAim", 1}, ToggleBKey{"options.invertMouse", 0};
  static constexpr PrefOption<float> LevelKey{"options.mouseSensitivity", 0.5f};

  bool ToggleA = false;  // the mouse aims
  bool ToggleB = false;  // the vertical axis of the mouse is inverted
  float Level = 0;       // mouse sensitivity
  FIELDS(PlainComponent, ToggleA, ToggleB, Level)
};

enum class PlayerOption {
  HitMarks,
  FloatingNumbers,
  CameraShake,
  InvertReverse,
  LockCursor,
  UsualZoom,
  AimWithoutKey,
  MouseAim,
  InvertMouse,
  Sensitivity
};
NAMES(PlayerOption, HitMarks, FloatingNumbers, CameraShake, InvertReverse, LockCursor, UsualZoom, AimWithoutKey,
      MouseAim, InvertMouse, Sensitivity)

/// A switch of the player: the field with its value, and the key under which the value is stored.
template <class C>
struct PlayerSwitch {
  PlayerOption Option;
  bool C::* IsOn;
  PrefOption<int> Stored;
  bool ToggleAvailabilityComponent::* Allowed = nullptr;  // null if all players may use the switch

  bool IsFor(const ToggleAvailabilityComponent& player) const { return !Allowed || player.*Allowed; }
};

/// The page, loading and saving all use this table. `BattleOptionsSystem` passes the values to the battle.
inline constexpr auto PlayerSwitches = [] {
  using enum PlayerOption;
  using Group = ToggleGroupComponent;
  using Mouse = ToggleSliderComponent;
  using Available = ToggleAvailabilityComponent;
  return std::tuple{
      PlayerSwitch<HitMarksOption>{HitMarks, &HitMarksOption::IsOn, HitMarksOption::Option},
      PlayerSwitch<FloatingNumbersOption>{FloatingNumbers, &FloatingNumbersOption::IsOn, FloatingNumbersOption::Option},
      PlayerSwitch<CameraShakeOption>{CameraShake, &CameraShakeOption::IsOn, CameraShakeOption::Option},
      PlayerSwitch<Group>{InvertReverse, &Group::OptionA, Group::OptionAKey},
      PlayerSwitch<Group>{LockCursor, &Group::OptionB, Group::OptionBKey},
      PlayerSwitch<Group>{AimWithoutKey, &Group::OptionD, Group::OptionDKey, &Available::AllowD},
      PlayerSwitch<Group>{UsualZoom, &Group::OptionC, Group::OptionCKey, &Available::AllowC},
      PlayerSwitch<Mouse>{MouseAim, &Mouse::ToggleA, Mouse::ToggleAKey},
      PlayerSwitch<Mouse>{InvertMouse, &Mouse::ToggleB, Mouse::ToggleBKey}};
}();

/// Calls `use` for each switch whose value is in component `C`.
template <class C>
void EachSwitchOf(const auto& use) {
  const auto useOwn = [&]<class Other>(const PlayerSwitch<Other>& each) {
    if constexpr (std::is_same_v<Other, C>) use(each);
  };
  std::apply([&](const auto&... each) { (useOwn(each), ...); }, PlayerSwitches);
}

// Sent by buttons.
struct ToggleGroupResetEvent : EcsEvent {};
struct ToggleSliderResetEvent : EcsEvent {};

}  // namespace game
