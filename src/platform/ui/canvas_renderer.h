#pragma once

#include <functional>

#include "platform/core/component.h"
#include "platform/core/geometry.h"
#include "platform/ui/vertex_helper.h"

namespace platform {

class Material;
class Mesh;
class Texture;

/// What a graphic hands over to be drawn. It is kept until somebody looks.
class CanvasRenderer : public Component {
 public:
  FIELDS(Component)

  void SetMesh(const Ref<Mesh>& value);
  void SetMesh(VertexHelper built);
  void SetMesh(std::function<void(VertexHelper&)> build);  // runs when somebody asks for the mesh
  Ref<Mesh> GetMesh() const;                               // none before the first update of its canvas
  const VertexHelper& Geometry() const;                    // the same as plain vertices
  void Clear();
  int VertexCount() const;

  void SetMaterial(const Ref<Material>& value, const Ref<Texture>& mainTexture);
  Ref<Material> GetMaterial() const { return material; }
  Ref<Texture> GetTexture() const { return texture; }
  void SetAlphaTexture(const Ref<Texture>& value) { alphaTexture = value; }
  Ref<Texture> GetAlphaTexture() const { return alphaTexture; }

  void EnableRectClipping(const Rect& rect);  // in the space of the root canvas
  void DisableRectClipping() { hasClip = false; }
  bool HasRectClipping() const { return hasClip; }
  Rect ClipRect() const { return clip; }

 private:
  mutable VertexHelper geometry;
  mutable std::function<void(VertexHelper&)> maker;  // of the geometry
  mutable Ref<Mesh> mesh;                            // given, or made from the geometry when somebody asks for it
  Ref<Material> material;
  Ref<Texture> texture, alphaTexture;
  Rect clip;
  bool hasClip = false;
};

}  // namespace platform
