#pragma once

#include "framework/framework.h"

namespace platform {
class Graphic;
class Material;
}  // namespace platform

namespace game {

/// Gives the graphic beside it a material of its own, which has the graphic's colour.
class MaterialTint : public Behaviour {
 public:
  FIELDS(Behaviour)
  void Awake() override;
  void Update() override;

 private:
  Ref<platform::Graphic> graphic;
  Ref<platform::Material> material;
};

}  // namespace game
