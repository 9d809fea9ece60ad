#pragma once

#include "framework/framework.h"

namespace game {

/// A vector and a number that all shaders can read.
struct ShaderGlobals {
  Vector4 Vector;
  float Number = 0;
  void Apply() const;
};

}  // namespace game
