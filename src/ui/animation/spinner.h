#pragma once

#include "framework/framework.h"

namespace game {

/// Turns its object clockwise by a fixed angle in every frame.
class Spinner : public Behaviour {
 public:
  float Angle = 1;  // degrees
  FIELDS(Behaviour, Angle)

  void Update() override { GetTransform()->Rotate(Vector3::Back, Angle); }
};

}  // namespace game
