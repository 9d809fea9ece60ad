#pragma once

#include "framework/framework.h"
#include "platform/graphics/camera_listener.h"
#include "platform/graphics/material.h"
#include "platform/graphics/property_values.h"
#include "platform/graphics/render_texture.h"
#include "platform/graphics/shader.h"

namespace game {

/// On a camera that renders only certain objects: provides its picture and a blurred copy to all shaders.
class ScreenBlurCapture : public Behaviour, public ImageEffect {
 public:
  static constexpr const char* ReplacementTag = "Captured";  // tag of the shaders whose objects the camera renders
  static inline const PropertyId CaptureProperty = "_ScreenCapture", BlurProperty = "_ScreenBlur";
  static inline const PropertyId TexelOffsetProperty = "_TexelOffset";
  static inline PerRun<Ref<RenderTexture>> CaptureTexture, BlurTexture;

  float BlurSpread = 0;  // in pixels of the blurred picture, which has half the size
  Ref<Shader> ReplacementShader, BlurShader;
  FIELDS(Behaviour, BlurSpread, ReplacementShader, BlurShader)

  void Start() override { Init(); }
  void OnDestroy() override;
  void Init();
  void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;
  static void ClearBlurTexture();

 private:
  void SetTexelOffset();
  Ref<Material> blurMaterial;
  float storedAspect = 0;  // the screen's aspect ratio when the textures were created
};

}  // namespace game
