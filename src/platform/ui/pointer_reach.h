#pragma once

namespace platform {

class GameObject;

struct PointerReach {
  /// Whether the pointer could press the object: no window covers its middle, and it is not scrolled out of view.
  static bool Includes(const GameObject& object);
};

}  // namespace platform
