#pragma once

#include "framework/framework.h"

namespace game {

/// Shows the box and the sphere collider of its object.
class ColliderGizmos : public Behaviour {
 public:
  bool Show = true;
  Color WireColor = Color::Green, FillColor{0, 1, 0, 0.25f};
  FIELDS(Behaviour, Show, WireColor, FillColor)

  Vector3 Center, Size;  // of the shape that was drawn last

  void OnDrawGizmos();
};

/// Keeps the object of a box collider unturned and unscaled, so that the box is what its numbers say.
class ColliderTransformCheck : public Behaviour {
 public:
  void Start() override;
};

}  // namespace game
