#pragma once

#include "render/postfx/fx_graphics.h"

namespace game {

/// Selects the level of detail of a water shader, and whether it uses the depth texture.
class WaterDepthQuality : public Behaviour {
 public:
  Ref<platform::Material> Material;
  int Quality = 2;
  bool UseDepth = true;
  Ref<platform::Camera> Camera;  // null for the main camera
  FIELDS(Behaviour, Material, Quality, UseDepth, Camera)

  void Start() override;
  void ApplyQuality();
  void OnCameraWillRender(const Ref<platform::Camera>& camera) const;
};

}  // namespace game
