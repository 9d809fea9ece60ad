#pragma once

#include <string>

#include "platform/core/per_run.h"
#include "platform/core/vector.h"

namespace platform {

/// Connects text fields to the desktop's input methods. These intercept keys, so they are only on while the player
/// types a text.
struct TextEntry {
  static void Begin(const void* writer);
  static void End(const void* writer);  // does nothing if another writer has begun since
  static bool IsOpen();

  static inline PerRun<std::string> Unfinished;  // text that an input method is still composing
  static inline PerRun<Vector2> Caret;           // position of the next letter, in pixels from the bottom left
};

}  // namespace platform
