#pragma once

#include "framework/framework.h"

namespace game {

/// Moves the player between the screens of the menu.
class ScreenStateManager : public Behaviour {
 public:
  static constexpr std::string_view OverlayFlag = "Overlay";

  FIELDS(Behaviour)
  std::function<void()> BackOverride;        // what the back key does while a popup is open
  int OverlayCountA = 0, OverlayCountB = 0;  // of open overlays

  void ClearBackOverride() { BackOverride = nullptr; }
  void ReleaseOverlay();  // after one was closed
  static Ref<ScreenStateManager> Instance() { return FindObjectOfType<ScreenStateManager>(); }
};

}  // namespace game
