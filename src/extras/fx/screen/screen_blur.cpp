/*
 * Provides a camera's picture and a blurred half-size copy as global shader textures. Init creates
 * both textures and directs the camera into the first; OnRenderImage then refreshes the blurred
 * one after each rendering. The textures are static, so all instances share them, and Init runs
 * again when the screen's aspect ratio changes.
 */
#include "extras/fx/screen/screen_blur.h"

#include "extras/fx/screen/screen_overlay.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/drawing.h"
#include "platform/graphics/material.h"
#include "platform/graphics/render_texture.h"
#include "platform/graphics/shader.h"
#include "platform/machine/screen.h"

namespace game {

REGISTER(ScreenBlurCapture);

static float ScreenAspect() { return static_cast<float>(Screen::Width()) / static_cast<float>(Screen::Height()); }

void ScreenBlurCapture::Init() {
  storedAspect = ScreenAspect();
  // Init can run repeatedly, so the textures of the previous run are released before new ones
  // replace them.
  OnDestroy();
  *CaptureTexture = New<RenderTexture>(Screen::Width(), Screen::Height(), 24);
  *BlurTexture = New<RenderTexture>(Screen::Width() >> 1, Screen::Height() >> 1, 0);
  Ref<Camera> camera = GetComponent<Camera>();
  camera->TargetTexture = *CaptureTexture;
  camera->SetReplacementShader(ReplacementShader, ReplacementTag);
  Shader::SetGlobalTexture(CaptureProperty, *CaptureTexture);
  Shader::SetGlobalTexture(BlurProperty, *BlurTexture);
  blurMaterial = New<Material>(BlurShader);
  SetTexelOffset();
}
void ScreenBlurCapture::OnDestroy() {
  for (Ref<RenderTexture>& texture : {std::ref(*CaptureTexture), std::ref(*BlurTexture)}) Destroy(texture);
}
void ScreenBlurCapture::SetTexelOffset() {
  // A blurred picture 960 pixels wide has a texel of 1/960, so a spread of 2 gives an offset of
  // about 0.0021.
  const Vector2 texel = (*BlurTexture)->TexelSize() * BlurSpread;
  blurMaterial->SetVector(TexelOffsetProperty, {texel.X, texel.Y});
}

void ScreenBlurCapture::OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  if (ScreenAspect() != storedAspect) {
    ClearBlurTexture();
    Init();
  }
  SetTexelOffset();
  const Ref<RenderTexture>& blur = *BlurTexture;
  Graphics::Blit(source, destination);
  Graphics::Blit(source, blur);
  // Pass 0 writes to a temporary texture because a blit cannot read and write the same one. Pass 1
  // writes back, so each round ends in the texture that the shaders know.
  for (int i = 0; i < 4; ++i) {
    Ref<RenderTexture> other = RenderTexture::GetTemporary(blur->Width(), blur->Height());
    Graphics::Blit(blur, other, blurMaterial, 0);
    Graphics::Blit(other, blur, blurMaterial, 1);
    RenderTexture::ReleaseTemporary(other);
  }
}
void ScreenBlurCapture::ClearBlurTexture() { ScreenOverlayEffect::ClearTexture(*BlurTexture); }

}  // namespace game
