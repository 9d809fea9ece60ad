#pragma once

#include "framework/framework.h"

namespace game {

/// Lets the end of a clip call whatever code has asked for.
class CallbackRelay : public Behaviour {
 public:
  FIELDS(Behaviour)
  std::function<void()> Action, OneTimeAction;

  void Run();
  void RunOnce();
  /// Makes the object fade in when it appears or is told to, and out before the relay runs.
  static Ref<GameObject> AddFading(const Ref<GameObject>& object);
  /// Sets the action, and fades the object out. Of one that cannot play its clip the action runs at once.
  static void HideThen(const Ref<GameObject>& object, std::function<void()> action);
};

}  // namespace game
