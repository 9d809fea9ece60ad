#pragma once

#include "framework/framework.h"

namespace game {

/// Distinguishes "nothing was chosen" from "null was chosen".
template <class T>
struct OptionalRef {
  bool HasValue = false;
  Ref<T> Value;
  void Set(Ref<T> value) { *this = {true, std::move(value)}; }
  void Clear() { *this = {}; }
};

}  // namespace game
