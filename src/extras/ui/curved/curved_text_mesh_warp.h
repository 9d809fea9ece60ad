#pragma once

#include "framework/framework.h"
#include "platform/ui/ui_behaviour.h"
#include "platform/ui/vertex_helper.h"

namespace platform {
class Mesh;
class MeshText;
}  // namespace platform

namespace game {

class CurvedCanvas;
class CurvedGraphicWarp;

/// Bends an additional mesh of a text.
class CurvedTextSubMeshPart : public UIBehaviour {
 public:
  FIELDS(UIBehaviour)
  void UpdateSubMesh(bool tessellate, bool curve);

 private:
  std::optional<VertexHelper> vertices;
  Ref<Mesh> curvedMesh;
};

/// Bends the mesh of a mesh text, to which mesh effects do not apply, and passes it to the text's renderer.
class CurvedTextMeshWarp : public UIBehaviour {
 public:
  FIELDS(UIBehaviour)
  bool ForceRebuild = false;  // rebuilds the mesh in the next LateUpdate

  void MarkDirty() { curvingRequired = tessellationRequired = true; }
  void OnEnable() override;
  void OnDisable() override;
  void LateUpdate() override;

 private:
  void FindParts();
  void FindSubMeshes();
  void OnTextChanged(const Ref<Object>& changed);
  void WatchPlace();
  void SavePlace();
  void RebuildText();
  void CurveAgain();
  Vector3 CanvasPosition() const;
  Vector3 CanvasUp() const;

  Ref<CurvedGraphicWarp> warp;
  Ref<MeshText> text;
  Ref<CurvedCanvas> settings;
  Ref<Mesh> curvedMesh;
  std::optional<VertexHelper> vertices;  // bent vertices of the text
  std::vector<Ref<CurvedTextSubMeshPart>> parts;
  Vector2 savedSize;
  Vector3 savedUp, savedPosition, savedScale;
  bool curvingRequired = false, tessellationRequired = false;
};

}  // namespace game
