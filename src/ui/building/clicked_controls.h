#pragma once

namespace platform {
class GameObject;
}

namespace game {

/// What all controls that are built to be clicked have in common. What a click sounds like is known above this folder.
struct ClickedControls {
  static inline void (*Built)(platform::GameObject& control) = nullptr;
  static void Add(platform::GameObject& control);  // before its button, whose click may take it off the screen
};

}  // namespace game
