#pragma once

#include "framework/framework.h"

namespace game {

/// Settings of one thread. Without them, every rule applies as written.
class ThreadSettings {
 public:
  static void Begin();  // from now on this thread has an empty table
  static bool HasCurrent();
  static bool Contains(const ClassInfo& key);
  static const Boxed& Get(const ClassInfo& key);       // KeyNotFoundError
  static void Add(const ClassInfo& key, Boxed value);  // DuplicateKeyError

  struct PinOverrideKey {};  // handlers made while it is set ignore their Pinned options
};

}  // namespace game
