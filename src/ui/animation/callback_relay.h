#pragma once

#include "framework/framework.h"

namespace game {

/// Calls a function that code has set, when an animation clip ends.
class CallbackRelay : public Behaviour {
 public:
  FIELDS(Behaviour)
  std::function<void()> Action, OneTimeAction;

  void Run();
  void RunOnce();
  /// Lets the object fade in on `ShowTrigger`, and fade out on `HideTrigger`. `Action` runs after the fade-out.
  static Ref<GameObject> AddFading(const Ref<GameObject>& object);
  /// Fades the object out, then runs the action. If the object is inactive, the action runs at once.
  static void HideThen(const Ref<GameObject>& object, std::function<void()> action);
};

}  // namespace game
