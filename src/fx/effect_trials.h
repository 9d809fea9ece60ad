#pragma once

#include "fx/hits/hit_scatter.h"
#include "platform/graphics/property_values.h"
#include "platform/graphics/renderer.h"

namespace game {

// For trying effects out in a scene, with keys.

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

}  // namespace game
