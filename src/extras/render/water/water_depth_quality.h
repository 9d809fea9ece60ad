#pragma once

#include "render/postfx/fx_graphics.h"

namespace game {

/// Chooses how much detail the shader of a water uses, and whether it reads the depth.
class WaterDepthQuality : public Behaviour {
 public:
  Ref<platform::Material> Material;
  int Quality = 2;
  bool UseDepth = true;
  Ref<platform::Camera> Camera;  // none: the main one
  FIELDS(Behaviour, Material, Quality, UseDepth, Camera)

  void Start() override;
  void ApplyQuality();
  void OnCameraWillRender(const Ref<platform::Camera>& camera) const;
};

}  // namespace game
