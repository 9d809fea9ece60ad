#pragma once

#include "platform/ui/text.h"

namespace platform {

class Mesh;

class MeshTextPart;

/// A text with pages and links. Without a canvas above it, it stands in the world.
///
/// Pages hold as many lines as fit the rectangle, at least one. Links are `<link=id>text</link>`. Mesh effects do not
/// act on it: whoever bends it takes its mesh and gives another one to its renderer.
class MeshText : public Text {
  int pageToDisplay = 1;

 public:
  int RenderMode = 255;  // 0: it does not hand its mesh to the renderer
  FIELDS(Text, pageToDisplay, RenderMode)

  struct Link {
    std::string Id, Text;
  };

  int PageToDisplay() const { return pageToDisplay; }
  void SetPageToDisplay(int value);
  int PageCount() const { return pageCount; }  // new after a canvas update or `ForceMeshUpdate`
  std::vector<Link> Links() const;
  int FindIntersectingLink(const Vector3& screenPoint, const Ref<Camera>& camera) const;  // index, -1 for none
  void ForceMeshUpdate();
  Ref<platform::Mesh> Mesh() const { return mesh; }  // of the last update, a new one each time
  std::vector<Ref<MeshTextPart>> SubMeshes() const;
  static EngineEvent<Ref<Object>>& TextChanged();  // inside of the update that made the mesh anew

 protected:
  LineRange ShownLines(const TextLayout& layout) const override;
  void UpdateGeometry() override;

 private:
  int LinesPerPage() const;

  int pageCount = 0;
  Ref<platform::Mesh> mesh;
};

/// A child object that carries a further mesh of a text, for letters of another font.
class MeshTextPart : public MaskableGraphic {
 public:
  FIELDS(MaskableGraphic)
  Ref<platform::Mesh> Mesh() const { return mesh; }
  void SetMesh(const Ref<platform::Mesh>& value) { mesh = value; }

 private:
  Ref<platform::Mesh> mesh;
};

}  // namespace platform
