#pragma once

#include "framework/framework.h"

namespace game {

/// Overrides rules of the framework for the current thread.
class ThreadSettings {
 public:
  static void Begin();  // starts with an empty table
  static bool HasCurrent();
  static bool Contains(const ClassInfo& key);
  static const Boxed& Get(const ClassInfo& key);       // throws KeyNotFoundError
  static void Add(const ClassInfo& key, Boxed value);  // throws DuplicateKeyError

  struct PinOverrideKey {};  // while this key is set, new handlers ignore their Pinned options
};

}  // namespace game
