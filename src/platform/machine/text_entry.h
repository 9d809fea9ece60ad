#pragma once

#include <string>

#include "platform/core/per_run.h"
#include "platform/core/vector.h"

namespace platform {

/// Between what a person writes in and the desktop's input methods: these take keys for themselves, so they are on only
/// while somebody writes.
struct TextEntry {
  static void Begin(const void* writer);
  static void End(const void* writer);  // nothing happens once another has begun
  static bool IsOpen();

  static inline PerRun<std::string> Unfinished;  // what an input method still works on
  static inline PerRun<Vector2> Caret;           // where the next letter comes, in pixels from the bottom left
};

}  // namespace platform
