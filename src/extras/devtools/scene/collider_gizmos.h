#pragma once

#include "framework/framework.h"

namespace game {

/// Draws the box or sphere collider of its object.
class ColliderGizmos : public Behaviour {
 public:
  bool Show = true;
  Color WireColor = Color::Green, FillColor{0, 1, 0, 0.25f};
  FIELDS(Behaviour, Show, WireColor, FillColor)

  Vector3 Center, Size;  // of the last shape drawn

  void OnDrawGizmos();
};

/// Resets rotation and scale of the object of a box collider, so that the box has exactly the configured size.
class ColliderTransformCheck : public Behaviour {
 public:
  void Start() override;
};

}  // namespace game
