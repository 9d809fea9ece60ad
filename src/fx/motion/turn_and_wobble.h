#pragma once

#include "framework/framework.h"

namespace game {

/// Rotates its object by a random number of whole degrees whenever it is enabled.
class RandomTurn : public Behaviour {
 public:
  Vector3 Axis = Vector3::Up;
  FIELDS(Behaviour, Axis)
  bool Started = false;

  void Start() override;
  void OnEnable() override;

 private:
  void Turn();
};

/// Rocks its object back and forth.
class SineWobble : public Behaviour {
 public:
  bool WobbleOn = true;
  int TicksPerSecond = 30;
  int AmplitudeX = 100, AmplitudeY = 200, AmplitudeZ = 300;  // degrees/s
  FIELDS(Behaviour, WobbleOn, TicksPerSecond, AmplitudeX, AmplitudeY, AmplitudeZ)

  Vector3 Phase;

  void Start() override;
  void OnEnable() override { StartCoroutine(Wobble()); }
  void OnDisable() override { StopAllCoroutines(); }

 private:
  Routine Wobble();
};

}  // namespace game
