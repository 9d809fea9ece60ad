#pragma once

#include <functional>

#include "platform/core/component.h"
#include "platform/core/geometry.h"
#include "platform/ui/vertex_helper.h"

namespace platform {

class Material;
class Mesh;
class Texture;

/// Holds the mesh and material of a graphic until they are drawn.
class CanvasRenderer : public Component {
 public:
  FIELDS(Component)

  void SetMesh(const Ref<Mesh>& value);
  void SetMesh(VertexHelper built);
  void SetMesh(std::function<void(VertexHelper&)> build);  // `build` runs when the mesh is first needed
  Ref<Mesh> GetMesh() const;                               // null before the first update of the canvas
  const VertexHelper& Geometry() const;                    // the mesh as plain vertices
  void Clear();
  int VertexCount() const;

  void SetMaterial(const Ref<Material>& value, const Ref<Texture>& mainTexture);
  Ref<Material> GetMaterial() const { return material; }
  Ref<Texture> GetTexture() const { return texture; }
  void SetAlphaTexture(const Ref<Texture>& value) { alphaTexture = value; }
  Ref<Texture> GetAlphaTexture() const { return alphaTexture; }

  void EnableRectClipping(const Rect& rect);  // `rect` is in the space of the root canvas
  void DisableRectClipping() { hasClip = false; }
  bool HasRectClipping() const { return hasClip; }
  Rect ClipRect() const { return clip; }

 private:
  mutable VertexHelper geometry;
  mutable std::function<void(VertexHelper&)> maker;  // creates `geometry` when needed
  mutable Ref<Mesh> mesh;                            // set by the caller, or created from `geometry` when needed
  Ref<Material> material;
  Ref<Texture> texture, alphaTexture;
  Rect clip;
  bool hasClip = false;
};

}  // namespace platform
