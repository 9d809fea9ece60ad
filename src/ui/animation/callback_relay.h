#pragma once

#include "framework/framework.h"

namespace game {

/// Lets an animation clip call `Action` at its end.
class CallbackRelay : public Behaviour {
 public:
  FIELDS(Behaviour)
  std::function<void()> Action, OneTimeAction;

  void Run();
  void RunOnce();
  /// Adds clips to the object: a fade-in on `ShowTrigger`, and a fade-out on `HideTrigger` that ends with `Action`.
  static Ref<GameObject> AddFading(const Ref<GameObject>& object);
  /// Fades the object out, then runs the action. If the object is inactive, the action runs at once.
  static void HideThen(const Ref<GameObject>& object, std::function<void()> action);
};

}  // namespace game
