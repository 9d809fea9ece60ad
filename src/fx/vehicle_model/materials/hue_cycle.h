#pragma once

#include "framework/framework.h"
#include "platform/graphics/material.h"

namespace game {

/// Changes the hue of painted materials continuously.
class HueCycleMaterials : public Behaviour {
 public:
  float Saturation = 1, Value = 1;
  float Speed = 1;  // cycles per second
  FIELDS(Behaviour, Saturation, Value, Speed)

  float Hue = 1;
  std::vector<Ref<Material>> Materials;

  void AddMaterial(const Ref<Material>& material) { Materials.push_back(material); }
  void Start() override;
  void Update() override;
};

}  // namespace game
