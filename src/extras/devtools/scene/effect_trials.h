#pragma once

#include "framework/framework.h"
#include "fx/hits/hit_scatter.h"
#include "fx/vehicle_model/hub/value_fan_out.h"
#include "platform/graphics/property_values.h"
#include "platform/graphics/renderer.h"

namespace game {

// Components for testing effects in a scene, with keys and clicks.

/// While P is pressed, creates pieces at the position of the mouse.
class ScatterTestSpawner : public Behaviour {
 public:
  std::vector<Ref<GameObject>> Prefabs = std::vector<Ref<GameObject>>(2);
  FIELDS(Behaviour, Prefabs)

  void Start() override;

 private:
  Routine Spawn();
  Ref<HitScatter> scatter;
};

/// Rotates its body with the arrow keys up and down. The material shows the speed.
class KeySpinBody : public Behaviour {
 public:
  static inline const PropertyId SpinProperty = "_Spin";

  float Torque = 0;  // radians per second²
  Ref<platform::Renderer> Renderer;
  FIELDS(Behaviour, Torque, Renderer)

  void Start() override;
  void Update() override;

 private:
  Ref<Rigidbody> body;
};

/// Changes values by keys: plus and minus on the keypad increase and decrease them, space sets them to zero.
class FanOutTestInput : public Behaviour {
 public:
  std::vector<Ref<ValueFanOut>> Targets;
  float Step = 0.003f;  // change per frame
  FIELDS(Behaviour, Targets, Step)

  float Value = 0;
  bool IncreaseHeld = false, DecreaseHeld = false;

  void Update() override;
};

/// Plays the effect of its GroundObject where the player clicks.
class ClickEffectTester : public Behaviour {
 public:
  void Update() override;
};

}  // namespace game
