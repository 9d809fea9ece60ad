#pragma once

#include "framework/framework.h"

namespace game {

/// An angle in degrees with its negative cosine, which runs from -1 at 0 to 1 at 180.
struct AngleValue {
  float Angle = 0, Value = -1;

  void SetAngle(float degrees);
};

/// Authored numbers of a view that is scaled and turned.
struct ViewTuning : Behaviour {
  float Scale = 1, MinScale = 0.67f, MaxScale = 1.25f, Speed = 5, Angle = 90;
  FIELDS(Behaviour, Scale, MinScale, MaxScale, Speed, Angle)
};

/// Authored numbers of a grid that fills one cell after the other.
struct GridTuning : Behaviour {
  float CellSize = 20, Pitch = 30, Delay = 1;
  FIELDS(Behaviour, CellSize, Pitch, Delay)
};

}  // namespace game
