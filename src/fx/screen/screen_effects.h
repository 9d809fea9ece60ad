#pragma once

#include "framework/scene/entity_behaviour.h"
#include "net/protocol/shared_marker.h"
#include "platform/graphics/camera_listener.h"
#include "platform/graphics/material.h"
#include "platform/graphics/render_texture.h"
#include "platform/graphics/renderer.h"
#include "platform/graphics/shader.h"

namespace game {

/// On a camera that shows certain objects only: gives their picture, and a blurred one, to all shaders.
class ScreenBlurCapture : public Behaviour, public ImageEffect {
 public:
  static constexpr const char* ReplacementTag = "Captured";  // of shaders whose objects are shown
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
  float storedAspect = 0;  // of the screen, when the textures were made
};

/// On a camera: an effect over the whole picture while its target is shown, which low quality does not do.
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

/// Takes a colour of everything below its object to a glow and back to black.
class MaterialColorFader : public Behaviour {
 public:
  static inline const PropertyId ColorProperty = "_GlowColor";

  Color BaseColor;
  float Intensity = 0;
  float FadeSpeed = 10;  // shares of the way per second
  bool On = false;
  FIELDS(Behaviour, BaseColor, Intensity, FadeSpeed, On)

  void Start() override { Init(); }
  void Init();
  void Update() override;

 private:
  std::vector<Ref<Material>> materials;
  Color current;
};

/// On the object of an entity that changes the picture: the effects beside it become part of that entity.
class ScreenEffectBehaviour : public EntityBehaviour {
 public:
  FIELDS(EntityBehaviour)
};
struct ScreenEffectMarker : PlainComponent, SharedMarker {};  // on the entity

}  // namespace game
