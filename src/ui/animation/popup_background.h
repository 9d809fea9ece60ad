#pragma once

#include "framework/framework.h"

namespace platform {
class Animator;
}

namespace game {

/// Sets a flag of the animators behind a popup: off while the popup is open, and on afterwards.
struct PopupBackground {
  static constexpr std::string_view Flag = "Background";
  static void Set(const std::vector<Ref<Animator>>& animators, bool isRunning);
};

}  // namespace game
