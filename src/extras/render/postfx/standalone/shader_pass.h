#pragma once

#include "framework/framework.h"
#include "platform/graphics/camera_listener.h"
#include "platform/graphics/material.h"
#include "render/postfx/standalone/blit_fx_base.h"

namespace game {

/// On a camera: draws its picture through a shader.
class MaterialPassEffect : public Behaviour, public ImageEffect {
 public:
  Ref<platform::Shader> Shader;
  FIELDS(Behaviour, Shader)
  Ref<platform::Material> Material;

  void Awake() override { Material = New<platform::Material>(Shader); }
  void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;
};

/// Draws the picture through its shader without setting any values.
class PlainMaterialFx : public ShaderFxBase {
 public:
  PlainMaterialFx() : ShaderFxBase("Sepia") {}
  void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override {
    BlitFxUtil::BlitWithMaterial(GetMaterial(), source, destination);
  }
};

}  // namespace game
