#pragma once

#include "framework/injected.h"

namespace game {

class IInputService;

/// A step, of a tutorial for example, that waits for something.
class StepBehaviour : public Behaviour {
 public:
  FIELDS(Behaviour)
  bool Finished = false;
  virtual void Finish() { Finished = true; }
};

/// Waits for an action, but not for ever.
class ActionOrTimeoutWait : public StepBehaviour {
 public:
  static constexpr std::string_view Action = "Fire";
  float Duration = 30;  // seconds
  FIELDS(StepBehaviour, Duration)
  float Elapsed = 0;

  void Update() override;
  static inline Injected<IInputService> Input;
};

/// Waits until the player drives.
class AnyAxisWait : public StepBehaviour {
 public:
  static constexpr std::array<std::string_view, 4> Actions{"MoveForward", "MoveBackward", "TurnLeft", "TurnRight"};
  void Update() override;
  static inline Injected<IInputService> Input;
};

class ActionHeldWait : public StepBehaviour {
 public:
  static constexpr std::string_view Action = "Fire";
  void Update() override;
  static inline Injected<IInputService> Input;
};

}  // namespace game
