/*
 * Holds default numbers for views and grids: the two behaviours list theirs as fields, and a plain
 * struct pairs an angle with a value.
 */
#pragma once

#include "framework/framework.h"

namespace game {

struct AngleValue {
  float Angle = 0, Value = -1;

  void SetAngle(float degrees);
};

struct ViewTuning : Behaviour {
  float Scale = 1, MinScale = 0.67f, MaxScale = 1.25f, Speed = 5, Angle = 90;
  FIELDS(Behaviour, Scale, MinScale, MaxScale, Speed, Angle)
};

struct GridTuning : Behaviour {
  float CellSize = 20, Pitch = 30, Delay = 1;
  FIELDS(Behaviour, CellSize, Pitch, Delay)
};

}  // namespace game
