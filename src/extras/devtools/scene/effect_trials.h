#pragma once

#include "framework/framework.h"
#include "fx/hits/hit_scatter.h"
#include "fx/vehicle_model/hub/value_fan_out.h"
#include "platform/graphics/property_values.h"
#include "platform/graphics/renderer.h"

namespace game {

// Components for testing effects in a scene, with keys and clicks.

/// While P is held, scatters copies of its prefabs around the point under the mouse.
class ScatterTestSpawner : public Behaviour {
 public:
  std::vector<Ref<GameObject>> Prefabs = std::vector<Ref<GameObject>>(2);
  FIELDS(Behaviour, Prefabs)

  void Start() override;

 private:
  Routine Spawn();
  Ref<HitScatter> scatter;
};

/// Spins its rigidbody while the up or down arrow key is held. The material of `Renderer` shows the speed.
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

/// Sets the value of its targets by keys: plus and minus on the keypad change the value, space resets it to 0.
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
