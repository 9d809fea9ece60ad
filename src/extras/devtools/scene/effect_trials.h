#pragma once

#include "framework/framework.h"
#include "fx/hits/hit_scatter.h"
#include "fx/vehicle_model/hub/value_fan_out.h"
#include "platform/graphics/property_values.h"
#include "platform/graphics/renderer.h"

namespace game {

// For trying effects out in a scene, with keys and clicks.

/// While P is held, pieces appear where the mouse points.
class ScatterTestSpawner : public Behaviour {
 public:
  std::vector<Ref<GameObject>> Prefabs = std::vector<Ref<GameObject>>(2);
  FIELDS(Behaviour, Prefabs)

  void Start() override;

 private:
  Routine Spawn();
  Ref<HitScatter> scatter;
};

/// The arrow keys up and down spin its body; the material shows how fast.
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

/// Moves values by hand: plus and minus of the keypad while they are held, space for zero.
class FanOutTestInput : public Behaviour {
 public:
  std::vector<Ref<ValueFanOut>> Targets;
  float Step = 0.003f;  // in each frame
  FIELDS(Behaviour, Targets, Step)

  float Value = 0;
  bool IncreaseHeld = false, DecreaseHeld = false;

  void Update() override;
};

/// Plays the effect of its GroundObject wherever the pointer clicks on something.
class ClickEffectTester : public Behaviour {
 public:
  void Update() override;
};

}  // namespace game
