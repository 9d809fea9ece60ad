/*
 * Draws four full-screen blurs. SeparableBlurFx and ConeTapBlurFx soften the whole picture by
 * filtering a reduced copy several times, with offsets that grow each time. AreaBlurFx blurs once
 * and can mix a reduced blurred copy with the sharp source. AccumulationBlurFx is the only one
 * that keeps a picture from frame to frame, so it must recreate it when the size changes.
 */
#include "extras/render/postfx/standalone/blurs.h"

namespace game {
namespace {

using Format = RenderTextureFormat;

const bool hasShaders = DefineFxShaders({{"QuickBlur", 5}, {"ConeTap"}, {"AreaBlur", 7}, {"Accumulation", 2}});

PerRun<Ref<Material>> coneTapMaterial;

}  // namespace

void SeparableBlurFx::Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  // Divides the size by two for each halving of the picture, so the blur stays about equally wide
  // on screen: 3 with one halving gives 1.5.
  const float spread = std::ldexp(BlurSize, -Downsample);
  const int firstPass = BlurType == 0 ? 1 : 3;
  Material->SetVector("_Settings", {spread, -spread});
  source->FilterMode = FilterMode::Bilinear;
  auto picture = TemporaryTexture::Drawn(source, FxSize::Of(source) >> Downsample, source->Format(), Material, 0);
  for (int i = 0; i < BlurIterations; ++i) {
    // Adds one to the spread in each iteration, so 1.5 is followed by 2.5.
    Material->SetVector("_Settings", {spread + i, -spread - i});
    picture.Filter(Material, firstPass);
    picture.Filter(Material, firstPass + 1);
  }
  Graphics::Blit(picture, destination);
}

// Every use of the material goes through here instead of through a reference kept by the instance,
// since OnDisable of any instance destroys the shared one.
const Ref<Material>& ConeTapBlurFx::SharedMaterial() const {
  return LazyMaterial(Shader, *coneTapMaterial, FxHideFlags::NotSaved);
}

void ConeTapBlurFx::Start() {
  // The shader is tested first, as the material is made from it.
  if (!Shader || !SharedMaterial()->Shader()->IsSupported) SetEnabled(false);
}

void ConeTapBlurFx::OnDisable() { FxGraphicsUtil::DestroyNow(*coneTapMaterial); }

void ConeTapBlurFx::OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  const FxSize size = FxSize::Of(source) / 4;
  TemporaryTexture picture = Tapped(source, size, 1);
  // With the defaults the offsets are 0.5, 1.1 and 1.7, after the 1 of the first reduction.
  for (int i = 0; i < Iterations; ++i) picture = Tapped(picture, size, 0.5f + i * BlurSpread);
  Graphics::Blit(picture, destination);
}

TemporaryTexture ConeTapBlurFx::Tapped(const Ref<Texture>& source, FxSize size, float offset) const {
  TemporaryTexture result(size);
  Graphics::BlitMultiTap(source, result, SharedMaterial(),
                         {{-offset, -offset}, {-offset, offset}, {offset, offset}, {offset, -offset}});
  return result;
}

void AreaBlurFx::Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  Material->SetFloat("_BlurSize", std::max(MaxBlurSize, 0.0f));
  Material->SetFloat("_BlurArea", BlurArea);
  source->FilterMode = FilterMode::Bilinear;
  // Quality picks a pair of passes and Mode one of the two: quality 1 with mode 0 gives pass 2.
  // Quality must stay within 0 to 2, as pass 6 is the one that combines the pictures below.
  const int pass = 2 * Quality + (Mode != 0 ? 1 : 0);
  if (Downsample <= 0) return Graphics::Blit(source, destination, Material, pass);
  const auto blurred =
      TemporaryTexture::Drawn(source, FxSize::Of(source) >> Downsample, source->Format(), Material, pass);
  Material->SetTexture("_Blurred", blurred);
  Graphics::Blit(source, destination, Material, 6);
}

void AccumulationBlurFx::OnDisable() {
  ShaderFxBase::OnDisable();
  FxGraphicsUtil::DestroyNow(accumulation);
}

void AccumulationBlurFx::OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  const FxSize size = FxSize::Of(source);
  if (!accumulation || FxSize::Of(accumulation) != size) {
    FxGraphicsUtil::DestroyNow(accumulation);
    accumulation = New<RenderTexture>(size.Width, size.Height, 0);
    accumulation->HideFlags = FxHideFlags::Hidden;
    // Starts with the current frame, so that the first blend does not mix in undefined pixels.
    Graphics::Blit(source, accumulation);
  }
  // Shrinks the earlier frames to a quarter and stretches them back, which softens the trail
  // before the new frame is blended in.
  if (ExtraBlur) Graphics::Blit(TemporaryTexture::Drawn(accumulation, size / 4, Format::Default), accumulation);
  // The limit leaves each new frame a share of at least 0.08, so the picture cannot freeze. The
  // default 0.8 gives a share of 0.2.
  BlurAmount = Mathf::Clamp(BlurAmount, 0, 0.92f);
  Ref<Material> material = GetMaterial();
  material->SetMainTexture(accumulation);
  material->SetFloat("_NewShare", 1 - BlurAmount);
  // The blend is written to the kept picture first and only then copied to the screen, so the next
  // frame continues from it.
  Graphics::Blit(source, accumulation, material);
  Graphics::Blit(accumulation, destination);
}

}  // namespace game
