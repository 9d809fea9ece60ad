/*
 * Draws the shown materials of the chosen renderers into a mask of screen size, from which the
 * bloom takes its glow. OnEnable takes over the bloom and attaches a command buffer to the camera.
 * Update records the buffer anew, and the camera runs it after its depth texture. OnRenderImage
 * then hands the mask to the bright pass of the bloom and lets the bloom draw the picture.
 */
#include "extras/render/postfx/standalone/highlight_mask.h"

#include "render/materials/paint_shader.h"

namespace game {
namespace {

const bool hasShaders = DefineFxShaders({{"HighlightMask"}, {"HighlightGlow", 2}});

/// Returns false for the material of an invisible part, because such parts must not glow.
bool IsHighlighted(const Material& material) {
  using Ids = PaintShaderIds;
  // A material without PaintIntValue counts as highlighted. With the value 0 it still counts while
  // FadeProgress is, for example, 0.3.
  return !material.HasProperty(Ids::PaintIntValue) || material.GetFloat(Ids::PaintIntValue) == 1 ||
         (material.HasProperty(Ids::FadeProgress) && material.GetFloat(Ids::FadeProgress) > 0);
}

}  // namespace

void HighlightMaskPass::Reset() {
  MaskShader = FxShader("HighlightMask");
  GlowShader = FxShader("HighlightGlow");
}

Ref<CommandBuffer> HighlightMaskPass::CreateCommandBuffer() {
  Ref<CommandBuffer> made = New<CommandBuffer>();
  made->SetName("Highlight mask");
  return made;
}

void HighlightMaskPass::OnEnable() {
  glow = GetComponent<QualityBloomFx>();
  // OnRenderImage calls the bloom directly, so the bloom must not also run as an effect of its
  // own.
  glow->SetEnabled(false);
  // Leaves before a buffer exists, which is the case that OnDisable tests first.
  if (!IsUsable(MaskShader) || !IsUsable(GlowShader)) return SetEnabled(false);
  buffer = CreateCommandBuffer();
  GetComponent<Camera>()->AddCommandBuffer(CameraEvent::AfterDepthTexture, buffer);
  const FxSize screen = FxSize::OfScreen();
  mask =
      New<RenderTexture>(screen.Width, screen.Height, 0, RenderTextureFormat::Default, RenderTextureReadWrite::Linear);
  maskMaterial = New<Material>(MaskShader);
  glow->BrightPassShader = GlowShader;
  glow->BrightPassMaterial = FxGraphicsUtil::NewMaterial(GlowShader, FxHideFlags::NotSaved);
}

void HighlightMaskPass::Update() {
  // Recorded commands stay in the buffer, so without this the draws of earlier frames would pile
  // up.
  buffer->Clear();
  buffer->SetRenderTarget(mask);
  buffer->ClearRenderTarget(true, true, Color::Black);
  for (const Ref<Renderer>& target : Targets) {
    if (!target) continue;
    // `part` also counts empty and skipped materials, because DrawRenderer needs the index of the
    // material within the renderer.
    for (int part = 0; const Ref<Material>& material : target->Materials()) {
      if (material && IsHighlighted(*material)) buffer->DrawRenderer(target, maskMaterial, part);
      ++part;
    }
  }
}

void HighlightMaskPass::OnDisable() {
  if (!buffer) return;
  // The camera must let go of the buffer before the buffer is destroyed.
  if (Ref<Camera> camera = GetComponent<Camera>()) camera->RemoveCommandBuffer(CameraEvent::AfterDepthTexture, buffer);
  FxGraphicsUtil::DestroyNow(buffer, mask, maskMaterial);
  if (glow) FxGraphicsUtil::DestroyNow(glow->BrightPassMaterial);
}

void HighlightMaskPass::OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  if (glow->BrightPassMaterial) glow->BrightPassMaterial->SetTexture("_Mask", mask);
  glow->OnRenderImage(source, destination);
}

}  // namespace game
