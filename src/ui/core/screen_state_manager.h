#pragma once

#include "framework/framework.h"

namespace game {

/// Moves the player between the screens of the menu.
class ScreenStateManager : public Behaviour {
 public:
  FIELDS(Behaviour)
  std::function<void()> BackOverride;  // what the back key does while a popup is open

  void ClearBackOverride() { BackOverride = nullptr; }
  static Ref<ScreenStateManager> Instance() { return FindObjectOfType<ScreenStateManager>(); }
};

}  // namespace game
