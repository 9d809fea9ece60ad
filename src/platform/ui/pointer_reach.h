#pragma once

namespace platform {

class GameObject;

struct PointerReach {
  /// Whether the pointer can press the object: no window covers its middle, and the object is not scrolled out of view.
  static bool Includes(const GameObject& object);
};

}  // namespace platform
