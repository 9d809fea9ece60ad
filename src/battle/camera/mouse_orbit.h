#pragma once

#include "framework/framework.h"

namespace game {

/// Turns its object with the mouse, and moves it while the right button is held.
class MouseOrbitBehaviour : public Behaviour {
 public:
  float YawSpeed = 250, PitchSpeed = 120;
  float MinPitch = -90, MaxPitch = 90;  // degrees
  float MoveSpeed = 1;
  FIELDS(Behaviour, YawSpeed, PitchSpeed, MinPitch, MaxPitch, MoveSpeed)
  float Yaw = 0, Pitch = 0;

  void OnEnable() override { ReadAngles(); }
  void Start() override { ReadAngles(); }
  void Update() override;

 private:
  void ReadAngles();
};

/// A MouseOrbitBehaviour with a limited pitch, for looking at an object from the side and from above.
class MouseDragLook : public MouseOrbitBehaviour {
 public:
  MouseDragLook() {
    MinPitch = -20;
    MaxPitch = 80;
  }
};

}  // namespace game
