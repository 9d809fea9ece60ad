#pragma once

#include "battle/camera_input/mouse_orbit_behaviour.h"
#include "framework/component.h"

namespace game {

/// Turns and moves an object with the mouse, for looking at it: never from below.
class MouseDragLook : public MouseOrbitBehaviour {
 public:
  MouseDragLook() {
    MinPitch = -20;
    MaxPitch = 80;
  }
};

/// Tuning of the view from the gun.
class SightViewSettings : public Behaviour {
 public:
  float FirstValue = 40, SecondValue = 23, ThirdValue = 30;
  FIELDS(Behaviour, FirstValue, SecondValue, ThirdValue)
};

/// Where an entity's object was.
struct SavedPose : PlainComponent {
  Vector3 Position;
  Quaternion Rotation;
  FIELDS(PlainComponent, Position, Rotation)

  SavedPose() = default;
  SavedPose(const Vector3& position, const Quaternion& rotation) : Position(position), Rotation(rotation) {}
};

}  // namespace game
