#pragma once

#include "framework/framework.h"

namespace game {

/// Lets an open window handle the back action of the menu. The last window that called `Take` handles it, as long as
/// that window is visible. Without such a window, the back action leaves the screen.
struct BackOverride {
  static void Take(const Ref<Component>& owner, std::function<void()> close);
  template <class T, class Method>
    requires std::is_member_function_pointer_v<Method>
  static void Take(T* owner, Method close) {
    Take(Ref<Component>(owner), [owner, close] { (owner->*close)(); });
  }
  static void Leave(const Component& owner);  // returns the back action to the previous owner
  static bool IsTaken();
  static bool IsOpen(const Ref<Transform>& part);  // whether `part` contains a visible window that has called `Take`
  static bool IsTakenBy(const Component& owner);   // whether `owner` handles the back action now
  static bool Run();                               // closes the current owner; returns false if there is none
  static void CloseAll();                          // for a change of screens; windows that need an answer stay open
};

}  // namespace game
