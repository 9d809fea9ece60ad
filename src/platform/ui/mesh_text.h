#pragma once

#include "platform/ui/text.h"

namespace platform {

class Mesh;

class MeshTextPart;

/// Shows a text with pages and links. Without a canvas above it, the text is in the world.
///
/// A page has as many lines as fit into the rectangle, but at least one. Links are written as `<link=id>text</link>`.
/// Mesh effects are ignored. To bend the text, change its mesh and pass the new mesh to the renderer.
class MeshText : public Text {
  int pageToDisplay = 1;

 public:
  int RenderMode = 255;  // 0: the mesh is not passed to the renderer
  FIELDS(Text, pageToDisplay, RenderMode)

  struct Link {
    std::string Id, Text;
  };

  int PageToDisplay() const { return pageToDisplay; }
  void SetPageToDisplay(int value);
  int PageCount() const { return pageCount; }  // changes with a canvas update or `ForceMeshUpdate`
  std::vector<Link> Links() const;
  /// Returns the index of the link, or -1.
  int FindIntersectingLink(const Vector3& screenPoint, const Ref<Camera>& camera) const;
  void ForceMeshUpdate();
  Ref<platform::Mesh> Mesh() const { return mesh; }  // mesh of the last update; each update creates a new one
  std::vector<Ref<MeshTextPart>> SubMeshes() const;
  static EngineEvent<Ref<Object>>& TextChanged();  // called during an update, after the mesh was created

 protected:
  LineRange ShownLines(const TextLayout& layout) const override;
  void UpdateGeometry() override;

 private:
  int LinesPerPage() const;

  int pageCount = 0;
  Ref<platform::Mesh> mesh;
};

/// Holds another mesh of a text, for letters of another font. It is on a child object.
class MeshTextPart : public MaskableGraphic {
 public:
  FIELDS(MaskableGraphic)
  Ref<platform::Mesh> Mesh() const { return mesh; }
  void SetMesh(const Ref<platform::Mesh>& value) { mesh = value; }

 private:
  Ref<platform::Mesh> mesh;
};

}  // namespace platform
