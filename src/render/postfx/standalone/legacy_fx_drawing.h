#pragma once

#include "render/postfx/fx_graphics.h"

namespace game {

/// Draws rectangles with every pass of a material.
struct LegacyFxDrawing {
  static void DrawRectQuad(float x1, float x2, float y1, float y2, const Ref<Texture>& source,
                           const Ref<RenderTexture>& destination, const Ref<Material>& material);
  /// Draws a rectangle that fills the camera's view at a distance.
  static void DrawCameraPlaneQuad(float distance, const Ref<Texture>& source, const Ref<RenderTexture>& destination,
                                  const Ref<Material>& material, const Ref<Camera>& camera);
  /// Draws over the outermost pixels of a texture.
  static void DrawEdgeStrips(const Ref<RenderTexture>& destination, const Ref<Material>& material);
  static void LogNotice();
};

}  // namespace game
