/*
 * Draws the camera's picture through an overlay material whose strength depends on whether the
 * target object is active. Init hides the target and creates the material; ApplyQuality runs later
 * and shows the target from quality level 2 upwards.
 */
#include "extras/fx/screen/screen_overlay.h"

#include "platform/graphics/drawing.h"
#include "platform/graphics/material.h"
#include "platform/graphics/render_texture.h"
#include "platform/machine/quality.h"

namespace game {

REGISTER(ScreenOverlayEffect);

void ScreenOverlayEffect::Init() {
  Target->GetGameObject()->SetActive(false);
  overlayMaterial = New<Material>(OverlayShader);
}
void ScreenOverlayEffect::ApplyQuality() { Target->GetGameObject()->SetActive(QualitySettings::GetQualityLevel() > 1); }
void ScreenOverlayEffect::OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  // A strength of 0 replaces an early return, because the picture must reach the destination in
  // either case.
  overlayMaterial->SetFloat(StrengthProperty, Target->GetGameObject()->ActiveSelf() ? Strength : 0);
  Graphics::Blit(source, destination, overlayMaterial, 0);
}
void ScreenOverlayEffect::ClearTexture(const Ref<RenderTexture>& texture) {
  Graphics::Blit(New<RenderTexture>(1, 1, 0), texture);
}

}  // namespace game
