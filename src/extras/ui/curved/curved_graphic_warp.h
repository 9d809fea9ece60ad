#pragma once

#include "framework/framework.h"
#include "platform/core/matrix.h"
#include "platform/ui/font.h"
#include "platform/ui/mesh_effect.h"
#include "platform/ui/vertex_helper.h"

namespace platform {
class Graphic;
class Image;
class MeshText;
class MeshTextPart;
class Text;
}  // namespace platform

namespace game {

class CurvedCanvas;

/// Bends the mesh of its graphic like the canvas above: divides it into pieces, then moves their corners. Both results
/// are cached until something changes.
class CurvedGraphicWarp : public BaseMeshEffect {
 public:
  bool NoTessellation = false;  // only moves the corners of the graphic
  FIELDS(BaseMeshEffect, NoTessellation)

  bool TessellationRequired = true, CurvingRequired = true;

  Ref<CurvedCanvas> FindSettings(bool force);
  void ModifyMesh(VertexHelper& mesh) override;
  UIVertex CurveVertex(const UIVertex& vertex, float radius, const Vector2& canvasSize) const;
  void MarkForTessellation() { TessellationRequired = true; }

  void OnEnable() override;
  void OnDisable() override;
  void Update() override;

 private:
  using Vertices = std::vector<UIVertex>;
  void OnFontTextureRebuilt(const Ref<Font>& font);
  void CheckTextUv();
  void ModifyVertices(Vertices& vertices);
  void TessellateGraphic(Vertices& vertices);
  void TessellateQuad(const UIVertex* quad, const Vector2& largest, Vertices& pieces) const;
  void WatchLook();
  void WatchPlace();

  Ref<CurvedCanvas> settings;
  Ref<Graphic> graphic;
  Ref<Image> image;
  Ref<Text> text;
  Ref<MeshText> meshText;
  Ref<MeshTextPart> meshTextPart;

  bool isRotated = false;  // relative to the canvas
  Matrix4x4 toCanvas, fromCanvas;
  Vertices output;                 // three vertices per triangle
  Vertices tessellated;            // before bending
  Vector3 savedPosition, savedUp;  // in the canvas's local space
  Vector2 savedSize, savedUv;
  Color savedColor;
  float savedFillAmount = 0;
};

}  // namespace game
