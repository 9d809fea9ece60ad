/*
 * Limits the detail of the water's shader and switches its keywords to match the use of depth. A
 * camera has to produce the depth texture before such a shader can read it.
 */
#include "extras/render/water/water_depth_quality.h"

#include "render/water/water_material.h"

namespace game {

void WaterDepthQuality::Start() {
  if (Material) ApplyQuality();
}

void WaterDepthQuality::ApplyQuality() {
  // Quality 2 and above gives 501, 1 gives 301, and 0 or less gives 201.
  Material->Shader()->MaximumLod = Quality > 1 ? 501 : Quality == 1 ? 301 : 201;
  // Overwrites the setting, so OnCameraWillRender does not request depth either.
  if (!FxGraphicsUtil::Supports(RenderTextureFormat::Depth)) UseDepth = false;
  if (!UseDepth) return WaterKeywords::Choose(WaterKeywords::NoDepth, WaterKeywords::Depth);
  WaterKeywords::Choose(WaterKeywords::Depth, WaterKeywords::NoDepth);
  if (!Camera) Camera = platform::Camera::Main();
  OnCameraWillRender(Camera);
}

void WaterDepthQuality::OnCameraWillRender(const Ref<platform::Camera>& camera) const {
  if (camera && UseDepth) camera->DepthTextureMode |= DepthTexture::Depth;
}

}  // namespace game
