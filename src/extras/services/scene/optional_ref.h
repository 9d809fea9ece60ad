#pragma once

#include "framework/framework.h"

namespace game {

/// Tells "nothing was chosen" from "none was chosen".
template <class T>
struct OptionalRef {
  bool HasValue = false;
  Ref<T> Value;
  void Set(Ref<T> value) { *this = {true, std::move(value)}; }
  void Clear() { *this = {}; }
};

}  // namespace game
