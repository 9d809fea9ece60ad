#include "platform/ui/canvas_renderer.h"

#include "platform/graphics/material.h"
#include "platform/graphics/mesh.h"
#include "platform/graphics/texture.h"

namespace platform {

void CanvasRenderer::SetMesh(const Ref<Mesh>& value) {
  geometry.Clear();
  mesh = value;
}

void CanvasRenderer::SetMesh(VertexHelper built) {
  geometry = std::move(built);
  mesh = nullptr;
}

Ref<Mesh> CanvasRenderer::GetMesh() const {
  if (!mesh && geometry.CurrentVertCount() > 0) {
    mesh = New<Mesh>();
    geometry.FillMesh(mesh);
  }
  return mesh;
}

int CanvasRenderer::VertexCount() const { return mesh ? mesh->VertexCount() : geometry.CurrentVertCount(); }

void CanvasRenderer::Clear() { SetMesh(VertexHelper()); }

void CanvasRenderer::SetMaterial(const Ref<Material>& value, const Ref<Texture>& mainTexture) {
  material = value;
  texture = mainTexture;
}

void CanvasRenderer::EnableRectClipping(const Rect& rect) {
  clip = rect;
  hasClip = true;
}

}  // namespace platform
