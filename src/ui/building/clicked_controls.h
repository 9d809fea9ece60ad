#pragma once

namespace platform {
class GameObject;
}

namespace game {

/// Told of each control that is built to be clicked. What a click sounds like is known above this folder.
struct ClickedControls {
  static inline void (*Built)(platform::GameObject& control) = nullptr;
  static void Add(platform::GameObject& control) {
    if (Built) Built(control);
  }
};

}  // namespace game
