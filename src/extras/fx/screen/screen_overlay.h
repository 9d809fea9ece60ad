#pragma once

#include "framework/framework.h"
#include "platform/graphics/camera_listener.h"
#include "platform/graphics/material.h"
#include "platform/graphics/property_values.h"
#include "platform/graphics/render_texture.h"
#include "platform/graphics/shader.h"

namespace game {

/// On a camera: covers the picture with an effect while its target is visible. Disabled at low quality.
class ScreenOverlayEffect : public Behaviour, public ImageEffect {
 public:
  static inline const PropertyId StrengthProperty = "_Strength";

  Ref<Shader> OverlayShader;
  float Strength = 0;
  Ref<Component> Target;
  FIELDS(Behaviour, OverlayShader, Strength, Target)

  void Awake() override { Init(); }
  void Start() override { ApplyQuality(); }
  void Init();
  void ApplyQuality();
  void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;
  static void ClearTexture(const Ref<RenderTexture>& texture);

 private:
  Ref<Material> overlayMaterial;
};

}  // namespace game
