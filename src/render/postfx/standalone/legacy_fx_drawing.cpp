/*
 * Draws textured rectangles with a material, for effects that need their own geometry instead of a
 * plain blit. Each public drawing function fills a DrawnShape with AddQuad and gives it to
 * DrawEachPass, which makes the destination active and runs the passes in order. The destination
 * stays active afterwards.
 */
#include "render/postfx/standalone/legacy_fx_drawing.h"

namespace game {
namespace {

// Lists the corners in order around the rectangle. The second texture coordinate is 1 at the low
// edge and 0 at the high one.
void AddQuad(DrawnShape& shape, Vector2 low, Vector2 high, float z = 0.1f) {
  shape.Vertices.insert(shape.Vertices.end(), {{{low.X, low.Y, z}, {0, 1}},
                                               {{high.X, low.Y, z}, {1, 1}},
                                               {{high.X, high.Y, z}, {1, 0}},
                                               {{low.X, high.Y, z}, {0, 0}}});
}

void DrawEachPass(const DrawnShape& shape, const Ref<RenderTexture>& destination, const Ref<Material>& material) {
  RenderTexture::SetActive(destination);
  for (int pass = 0; pass < material->PassCount(); ++pass) Graphics::DrawShape(material, pass, shape);
}

}  // namespace

void LegacyFxDrawing::DrawRectQuad(float x1, float x2, float y1, float y2, const Ref<Texture>& source,
                                   const Ref<RenderTexture>& destination, const Ref<Material>& material) {
  DrawnShape shape;
  AddQuad(shape, {x1, y1}, {x2, y2});
  material->SetMainTexture(source);
  DrawEachPass(shape, destination, material);
}

void LegacyFxDrawing::DrawCameraPlaneQuad(float distance, const Ref<Texture>& source,
                                          const Ref<RenderTexture>& destination, const Ref<Material>& material,
                                          const Ref<Camera>& camera) {
  // Half the view height at that distance: 60 degrees at distance 10 gives about 5.77.
  const float up = distance * std::tan(camera->FieldOfView * 0.5f * Mathf::Deg2Rad);
  const Vector2 corner(up * camera->Aspect(), up);
  DrawnShape shape{.Projection = camera->ProjectionMatrix()};
  AddQuad(shape, -corner, corner, -distance);
  material->SetMainTexture(source);
  DrawEachPass(shape, destination, material);
}

void LegacyFxDrawing::DrawEdgeStrips(const Ref<RenderTexture>& destination, const Ref<Material>& material) {
  const Vector2 texel = destination->TexelSize();
  DrawnShape shape;
  // A texel is one pixel as a fraction of the side, so on a texture 100 pixels wide this strip
  // ends at 0.01.
  AddQuad(shape, {0, 0}, {texel.X, 1});
  AddQuad(shape, {1 - texel.X, 0}, {1, 1});
  AddQuad(shape, {0, 0}, {1, texel.Y});
  AddQuad(shape, {0, 1 - texel.Y}, {1, 1});
  DrawEachPass(shape, destination, material);
}

void LegacyFxDrawing::LogNotice() { Debug::Log("The drawing functions for image effects need no component"); }

}  // namespace game
