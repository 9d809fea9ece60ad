/*
 * Declares steps that stay unfinished until the player gives a certain input. Each one polls the
 * input service in its Update and ends through the Finish of its base class.
 */
#pragma once

#include "battle/input/action_names.h"
#include "extras/ui/gauges/step_behaviour.h"
#include "framework/injected.h"

namespace game {

class IInputService;

/// Waits for an action, but only for a limited time.
class ActionOrTimeoutWait : public StepBehaviour {
 public:
  static constexpr std::string_view Action = WeaponActions::Fire;
  // Compared with the sum of frame times, so the wait ends on the first update at or past this
  // value.
  float Duration = 30;  // seconds
  FIELDS(StepBehaviour, Duration)
  float Elapsed = 0;

  void Update() override;
  static inline Injected<IInputService> Input;
};

/// Waits until the player drives.
class AnyAxisWait : public StepBehaviour {
 public:
  // A value other than 0 on a single one of these is enough.
  static constexpr std::array<std::string_view, 4> Actions{DriveActions::Forward, DriveActions::Backward,
                                                           DriveActions::TurnLeft, DriveActions::TurnRight};
  void Update() override;
  static inline Injected<IInputService> Input;
};

// Waits until the fire action is held. Unlike ActionOrTimeoutWait, it has no time limit.
class ActionHeldWait : public StepBehaviour {
 public:
  static constexpr std::string_view Action = WeaponActions::Fire;
  void Update() override;
  static inline Injected<IInputService> Input;
};

}  // namespace game
