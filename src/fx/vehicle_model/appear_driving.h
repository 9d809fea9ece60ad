#pragma once

#include "framework/component.h"

namespace game {

// How far the effect around an object that appears has come: a value and its total, on the object's entity.
struct ProgressValueComponent : PlainComponent {
  float Value = 0;
  FIELDS(PlainComponent, Value)
};
struct ProgressTotalComponent : PlainComponent {
  float Total = 0;
  FIELDS(PlainComponent, Total)
};
struct RemainingTotalComponent : ProgressTotalComponent {};  // the effect shrinks as the value grows
struct ElapsedTotalComponent : ProgressTotalComponent {};    // it grows with the value

struct AppearEffectReady : PlainComponent {};

}  // namespace game
