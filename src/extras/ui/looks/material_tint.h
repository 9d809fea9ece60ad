#pragma once

#include "framework/framework.h"
#include "platform/core/behaviour.h"

namespace platform {
class Graphic;
class Material;
}  // namespace platform

namespace game {

/// Gives the graphic on the same object its own material, tinted with the graphic's colour.
class MaterialTint : public Behaviour {
 public:
  FIELDS(Behaviour)
  void Awake() override;
  void Update() override;

 private:
  Ref<platform::Graphic> graphic;
  Ref<platform::Material> material;
};

/// Lets animation clips change a number in the material of the graphic on its object.
class GraphicMaterialFloat : public Behaviour {
 public:
  FIELDS(Behaviour)

  void SetProgress(float value) { Set("_Progress", value); }
  void SetIntensity(float value) { Set("_Intensity", value); }

 private:
  void Set(std::string_view property, float value);
};

}  // namespace game
