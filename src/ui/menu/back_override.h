#pragma once

#include "framework/framework.h"

namespace game {

/// The menu's back action belongs to what stands open over the screen: to the last one that took it, while that is
/// shown. Without an owner it leaves the screen.
struct BackOverride {
  static void Take(const Ref<Component>& owner, std::function<void()> close);
  template <class T, class Method>
    requires std::is_member_function_pointer_v<Method>
  static void Take(T* owner, Method close) {
    Take(Ref<Component>(owner), [owner, close] { (owner->*close)(); });
  }
  static void Leave(const Component& owner);  // the one that had it before has it again
  static bool IsTaken();
  static bool IsTakenBy(const Component& owner);  // and nobody took it since
  static bool Run();                              // false while nobody has it
  static void CloseAll();  // windows do not stay open over another screen; some insist on an answer
};

}  // namespace game
