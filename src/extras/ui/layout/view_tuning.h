#pragma once

#include "framework/framework.h"

namespace game {

/// An angle in degrees and its negative cosine, from -1 for 0 to 1 for 180 degrees.
struct AngleValue {
  float Angle = 0, Value = -1;

  void SetAngle(float degrees);
};

/// Configured numbers of a view that can be scaled and rotated.
struct ViewTuning : Behaviour {
  float Scale = 1, MinScale = 0.67f, MaxScale = 1.25f, Speed = 5, Angle = 90;
  FIELDS(Behaviour, Scale, MinScale, MaxScale, Speed, Angle)
};

/// Configured numbers of a grid whose cells are filled one after the other.
struct GridTuning : Behaviour {
  float CellSize = 20, Pitch = 30, Delay = 1;
  FIELDS(Behaviour, CellSize, Pitch, Delay)
};

}  // namespace game
