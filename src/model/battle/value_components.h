/*
 * Plain components that each hold a single number.
 */
#pragma once

#include "framework/component.h"

namespace game {

struct IntValueComponent : PlainComponent {
  int Value = 0;
  FIELDS(PlainComponent, Value)
};

struct FloatValueComponent : PlainComponent {
  float Value = 0;
  FIELDS(PlainComponent, Value)

  FloatValueComponent() = default;
  // Explicit, so a bare float does not turn into a component unnoticed.
  explicit FloatValueComponent(float value) : Value(value) {}
};

}  // namespace game
