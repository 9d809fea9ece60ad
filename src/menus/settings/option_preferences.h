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

/// A switch of the player: where its value stands, and under which key that is kept.
template <class C>
struct PlayerSwitch {
  PlayerOption Option;
  bool C::* IsOn;
  PrefOption<int> Stored;
  bool ToggleAvailabilityComponent::* Allowed = nullptr;  // none: it is for everybody

  bool IsFor(const ToggleAvailabilityComponent& player) const { return !Allowed || player.*Allowed; }
};

/// Page, loading and saving follow from this table; `BattleOptionsSystem` hands the values to the battle.
inline constexpr auto PlayerSwitches = [] {
  using enum PlayerOption;
  using Group = ToggleGroupComponent;
  using Mouse = ToggleSliderComponent;
  using Available = ToggleAvailabilityComponent;
  return std::tuple{PlayerSwitch<ToggleOptionA>{HitMarks, &ToggleOptionA::IsOn, ToggleOptionA::Option},
                    PlayerSwitch<ToggleOptionB>{FloatingNumbers, &ToggleOptionB::IsOn, ToggleOptionB::Option},
                    PlayerSwitch<ToggleOptionC>{CameraShake, &ToggleOptionC::IsOn, ToggleOptionC::Option},
                    PlayerSwitch<Group>{InvertReverse, &Group::OptionA, Group::OptionAKey},
                    PlayerSwitch<Group>{LockCursor, &Group::OptionB, Group::OptionBKey},
                    PlayerSwitch<Group>{AimWithoutKey, &Group::OptionD, Group::OptionDKey, &Available::AllowD},
                    PlayerSwitch<Group>{UsualZoom, &Group::OptionC, Group::OptionCKey, &Available::AllowC},
                    PlayerSwitch<Mouse>{MouseAim, &Mouse::ToggleA, Mouse::ToggleAKey},
                    PlayerSwitch<Mouse>{InvertMouse, &Mouse::ToggleB, Mouse::ToggleBKey}};
}();

/// Those whose values stand in this component.
template <class C>
void EachSwitchOf(const auto& use) {
  const auto useOwn = [&]<class Other>(const PlayerSwitch<Other>& each) {
    if constexpr (std::is_same_v<Other, C>) use(each);
  };
  std::apply([&](const auto&... each) { (useOwn(each), ...); }, PlayerSwitches);
}

// Buttons.
struct ToggleGroupResetEvent : EcsEvent {};
struct ToggleSliderResetEvent : EcsEvent {};

}  // namespace game
