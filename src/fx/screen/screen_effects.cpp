/*
 * Changes or captures camera pictures, and fades a glow colour on materials. The capture keeps a
 * full picture and a blurred one in shared textures, which shaders read as global properties, and
 * makes both again when the screen's aspect changes. The overlay draws through its own material,
 * with a strength that depends on whether its target is active. The system at the end connects an
 * entity with the effect behaviour on its scene object.
 */
#include "fx/screen/screen_effects.h"

#include "framework/needs/log.h"
#include "framework/system.h"
#include "model/vehicle/model_objects.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/drawing.h"
#include "platform/machine/quality.h"
#include "platform/machine/screen.h"

namespace game {

REGISTER(ScreenBlurCapture);
REGISTER(ScreenOverlayEffect);
REGISTER(MaterialColorFader);
REGISTER(ScreenEffectBehaviour);
REGISTER(ScreenEffectMarker);

static float ScreenAspect() { return static_cast<float>(Screen::Width()) / static_cast<float>(Screen::Height()); }

void ScreenBlurCapture::Init() {
  storedAspect = ScreenAspect();
  // `Init` also runs after a change of aspect, so the previous textures are destroyed before their
  // references are replaced.
  OnDestroy();
  *CaptureTexture = New<RenderTexture>(Screen::Width(), Screen::Height(), 24);
  *BlurTexture = New<RenderTexture>(Screen::Width() >> 1, Screen::Height() >> 1, 0);
  Ref<Camera> camera = GetComponent<Camera>();
  camera->TargetTexture = *CaptureTexture;
  camera->SetReplacementShader(ReplacementShader, ReplacementTag);
  Shader::SetGlobalTexture(CaptureProperty, *CaptureTexture);
  Shader::SetGlobalTexture(BlurProperty, *BlurTexture);
  blurMaterial = New<Material>(BlurShader);
  // Needs the blur texture for its size and the material to write to, so both are made before it.
  SetTexelOffset();
}
void ScreenBlurCapture::OnDestroy() {
  for (Ref<RenderTexture>& texture : {std::ref(*CaptureTexture), std::ref(*BlurTexture)}) Destroy(texture);
}
void ScreenBlurCapture::SetTexelOffset() {
  const Vector2 texel = (*BlurTexture)->TexelSize() * BlurSpread;
  blurMaterial->SetVector(TexelOffsetProperty, {texel.X, texel.Y});
}

void ScreenBlurCapture::OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  // Both ratios come from the same division, so an exact comparison finds no change while the
  // screen stays the same.
  if (ScreenAspect() != storedAspect) {
    ClearBlurTexture();
    Init();
  }
  // Repeated for each picture, so a new `BlurSpread` works at once.
  SetTexelOffset();
  const Ref<RenderTexture>& blur = *BlurTexture;
  // The picture itself passes through unchanged; the blur is a by-product in its own texture.
  Graphics::Blit(source, destination);
  Graphics::Blit(source, blur);
  // Each round runs one pass into a temporary texture and the other pass back, because a texture
  // cannot be read and written in the same draw. The result therefore ends in the shared texture,
  // and four rounds widen the blur.
  for (int i = 0; i < 4; ++i) {
    Ref<RenderTexture> other = RenderTexture::GetTemporary(blur->Width(), blur->Height());
    Graphics::Blit(blur, other, blurMaterial, 0);
    Graphics::Blit(other, blur, blurMaterial, 1);
    RenderTexture::ReleaseTemporary(other);
  }
}
void ScreenBlurCapture::ClearBlurTexture() { ScreenOverlayEffect::ClearTexture(*BlurTexture); }

void ScreenOverlayEffect::Init() {
  // Hidden from `Awake` until `Start` looks at the quality: levels 0 and 1 keep it hidden, 2 and
  // above show it.
  Target->GetGameObject()->SetActive(false);
  overlayMaterial = New<Material>(OverlayShader);
}
void ScreenOverlayEffect::ApplyQuality() { Target->GetGameObject()->SetActive(QualitySettings::GetQualityLevel() > 1); }
void ScreenOverlayEffect::OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  // Strength 0 replaces skipping the draw, because the destination must still receive the picture.
  overlayMaterial->SetFloat(StrengthProperty, Target->GetGameObject()->ActiveSelf() ? Strength : 0);
  Graphics::Blit(source, destination, overlayMaterial, 0);
}
void ScreenOverlayEffect::ClearTexture(const Ref<RenderTexture>& texture) {
  Graphics::Blit(New<RenderTexture>(1, 1, 0), texture);
}

void MaterialColorFader::Init() {
  for (const Ref<Renderer>& renderer : GetComponentsInChildren<Renderer>()) {
    // Collected once, so renderers that are added below the object later keep their colour.
    for (const Ref<Material>& material : renderer->Materials()) materials.push_back(material);
  }
}
void MaterialColorFader::Update() {
  const Color target = On ? BaseColor * Intensity : Color::Black;
  // Covers a share of the remaining way, so the fade slows down near its end. At 0.02 s per frame
  // and a speed of 10, the distance shrinks from 1 to 0.8 and then to 0.64.
  current = Color::Lerp(current, target, Time::DeltaTime() * FadeSpeed);
  for (const Ref<Material>& material : materials) material->SetColor(ColorProperty, current);
}

namespace {

class ScreenEffectBindingSystem : public EntityLookup {
 public:
  struct EffectNode : Node {
    Has<ScreenEffectMarker> IsEffect;
    Has<SceneObjectComponent> Scene;
  };

  ScreenEffectBindingSystem() { On<&ScreenEffectBindingSystem::BindEntity>(); }
  void BindEntity(ComponentAddedEvent&, EffectNode& node) {
    Ref<ScreenEffectBehaviour> binding = node.Scene->GameObject->GetComponent<ScreenEffectBehaviour>();
    if (!binding) {
      return Log::LoggerOf<ScreenEffectBindingSystem>().Format(LogLevel::Warn, "The object of {0} is no screen effect",
                                                               *node.Entity);
    }
    // The behaviour may already belong to this entity, and then it is not attached a second time.
    if (binding->Entity.get() != node.Entity) binding->AttachEntity(*node.Entity);
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, ScreenEffectBindingSystem);

}  // namespace game
