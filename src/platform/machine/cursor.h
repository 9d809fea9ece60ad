#pragma once

#include <string>

#include "platform/core/fields.h"
#include "platform/core/per_run.h"
#include "platform/core/ref.h"
#include "platform/core/vector.h"

namespace platform {

enum class CursorLockMode { None, Locked, Confined };
NAMES(CursorLockMode, None, Locked, Confined)

/// Controls the mouse cursor. Its visibility and its lock are independent.
struct Cursor {
  static inline PerRun<bool> Visible = true;
  static inline PerRun<CursorLockMode> LockState;

  static void SetCursor(const Ref<Object>& texture, Vector2 hotspot);  // null: the system's own cursor
  static Ref<Object> Texture();
  static Vector2 Hotspot();
};

struct Clipboard {
  static inline PerRun<std::string> Text;
};

}  // namespace platform
