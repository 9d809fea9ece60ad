/*
 * Groups three floats in a record and writes a vector component by index: 0 is X, 1 is Y, and
 * other indices raise an index error before anything is written.
 */
#pragma once

#include "framework/framework.h"

namespace game {

struct FloatTriple {
  float First = 0, Second = 0, Third = 0;
  RECORD(First, Second, Third)
};

struct Float2 {
  static void SetComponent(Vector2& vector, int index, float value) {
    if (index != 0 && index != 1) ThrowIndexError(index, 2);
    (index == 0 ? vector.X : vector.Y) = value;
  }
};

}  // namespace game
