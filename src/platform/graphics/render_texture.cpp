/*
 * Creates render textures, tracks the temporary ones and records what a texture shows.
 * GetTemporary lists each new texture until ReleaseTemporary removes it, and OpenTemporaries
 * counts those still listed. The active texture is not stored here: it is the first of the current
 * render targets in Graphics.
 */
#include "platform/graphics/render_texture.h"

#include <algorithm>

#include "platform/core/debug.h"
#include "platform/graphics/draw_log.h"
#include "platform/graphics/drawing.h"
#include "platform/graphics/testing.h"

namespace platform {
namespace {

REGISTER(RenderTexture);
PerRun<std::vector<Ref<RenderTexture>>> openTemporaries;

}  // namespace

RenderTexture::RenderTexture(int width, int height, int depth, RenderTextureFormat format,
                             RenderTextureReadWrite readWrite)
    : Texture(width, height), depth(depth), format(format), readWrite(readWrite) {}

Object* RenderTexture::CloneAsset() {
  auto* copy = new RenderTexture(Width(), Height(), depth, format, readWrite);
  CopyFields(*copy, *this);
  return copy;
}

Ref<RenderTexture> RenderTexture::GetTemporary(int width, int height, int depth, RenderTextureFormat format,
                                               RenderTextureReadWrite readWrite) {
  // Makes a new texture on each call; released ones are not reused.
  return openTemporaries->emplace_back(New<RenderTexture>(width, height, depth, format, readWrite));
}

void RenderTexture::ReleaseTemporary(const Ref<RenderTexture>& texture) {
  if (!texture) {
    std::erase(*openTemporaries, texture);  // also removes textures that were destroyed without a release
    return;
  }
  auto open = std::find(openTemporaries->begin(), openTemporaries->end(), texture);
  if (open == openTemporaries->end()) {
    Debug::LogError(texture->ToText() + " is not a temporary texture, or was already released", texture);
    return;
  }
  auto released = texture;  // a copy, because the argument can be the element that is removed
  // Removed from the list before Release, so a second call with the same texture finds nothing and
  // logs an error.
  openTemporaries->erase(open);
  released->Release();
}

int OpenTemporaries() { return static_cast<int>(openTemporaries->size()); }

Ref<RenderTexture> RenderTexture::Active() {
  auto& targets = Graphics::RenderTargets();
  // Null means that no render target is set.
  return targets.empty() ? Ref<RenderTexture>() : targets.front();
}
void RenderTexture::SetActive(const Ref<RenderTexture>& texture) { Graphics::SetRenderTarget(texture); }

void RenderTexture::DiscardContents() { DrawLog::Add({.Kind = DrawKind::Discard, .Targets = {this}}); }

// Clears View and Drawn, so that nothing older hides the new content. The overload for a view
// leaves Content as it is.
void RenderTexture::Show(const Color& content) {
  Content = content;
  View.reset();
  Drawn.reset();
}
void RenderTexture::Show(CameraView view) {
  View = std::move(view);
  Drawn.reset();
}

// The flag tells the two buffers of the same texture apart: true stands for depth.
RenderBuffer RenderTexture::ColorBuffer() { return {this, false}; }
RenderBuffer RenderTexture::DepthBuffer() { return {this, true}; }

bool RenderTexture::IsSrgb() const {
  // The format decides only if readWrite is Default: ARGB32 is then sRGB, while an explicit
  // setting other than SRGB gives false for any format.
  bool holdsBytes = format == RenderTextureFormat::ARGB32 || format == RenderTextureFormat::Default;
  return readWrite == RenderTextureReadWrite::SRGB || (readWrite == RenderTextureReadWrite::Default && holdsBytes);
}

}  // namespace platform
