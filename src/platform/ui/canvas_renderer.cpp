/*
 * Holds a mesh as a builder function, as vertices or as a `Mesh`. Each setter drops the earlier
 * content, and the getters convert only on request, keeping the result in members that const
 * methods may change.
 */
#include "platform/ui/canvas_renderer.h"

#include "platform/graphics/material.h"
#include "platform/graphics/mesh.h"
#include "platform/graphics/texture.h"

namespace platform {

void CanvasRenderer::SetMesh(const Ref<Mesh>& value) {
  Clear();
  mesh = value;
}

void CanvasRenderer::SetMesh(VertexHelper built) {
  // An old `mesh` left here would take precedence in `GetMesh` and `VertexCount`.
  Clear();
  geometry = std::move(built);
}

void CanvasRenderer::SetMesh(std::function<void(VertexHelper&)> build) {
  Clear();
  maker = std::move(build);
}

void CanvasRenderer::Clear() {
  geometry.Clear();
  maker = nullptr;
  mesh = nullptr;
}

const VertexHelper& CanvasRenderer::Geometry() const {
  // The exchange empties `maker` before the call, so each builder runs at most once.
  if (auto build = std::exchange(maker, nullptr)) build(geometry);
  if (mesh && geometry.CurrentVertCount() == 0) geometry = VertexHelper(mesh);
  return geometry;
}

Ref<Mesh> CanvasRenderer::GetMesh() const {
  // Content without vertices creates no mesh, so the result can be null.
  if (!mesh && Geometry().CurrentVertCount() > 0) {
    mesh = New<Mesh>();
    geometry.FillMesh(mesh);
  }
  return mesh;
}

int CanvasRenderer::VertexCount() const { return mesh ? mesh->VertexCount() : Geometry().CurrentVertCount(); }

void CanvasRenderer::SetMaterial(const Ref<Material>& value, const Ref<Texture>& mainTexture) {
  material = value;
  texture = mainTexture;
}

void CanvasRenderer::EnableRectClipping(const Rect& rect) {
  clip = rect;
  hasClip = true;
}

}  // namespace platform
