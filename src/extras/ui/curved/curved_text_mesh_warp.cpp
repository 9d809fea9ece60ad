/*
 * Keeps a bent copy of the text's mesh and gives it to the canvas renderer in LateUpdate. Event
 * listeners and WatchPlace only set flags, which LateUpdate then works off. A changed text, size
 * or scale leads to RebuildText, which divides a fresh flat mesh; a mere move or turn relative to
 * the canvas leads to CurveAgain, which reuses the stored vertices. Both pass the same step on to
 * the sub-mesh parts.
 */
#include "extras/ui/curved/curved_text_mesh_warp.h"

#include "extras/ui/curved/curved_canvas.h"
#include "extras/ui/curved/curved_graphic_warp.h"
#include "platform/graphics/mesh.h"
#include "platform/machine/application.h"
#include "platform/ui/canvas_renderer.h"
#include "platform/ui/mesh_text.h"
#include "platform/ui/rect_transform.h"
#include "ui/building/component_util.h"

namespace game {

constexpr int Renders = 255, DoesNotRender = 0;  // render modes of a mesh text

/// Divides the flat mesh of a text into pieces that can be bent.
static Ref<Mesh> Tessellated(const Ref<Mesh>& flat, CurvedGraphicWarp& warp, std::optional<VertexHelper>& vertices) {
  // The caller keeps this helper, because a later Bend works on its vertices without reading the
  // flat mesh again.
  vertices.emplace(flat);
  warp.TessellationRequired = true;
  warp.ModifyMesh(*vertices);
  auto mesh = New<Mesh>();
  vertices->FillMesh(mesh);
  return mesh;
}
static void Bend(const Ref<Mesh>& mesh, CurvedGraphicWarp& warp, VertexHelper& vertices) {
  warp.CurvingRequired = true;
  warp.ModifyMesh(vertices);
  vertices.FillMesh(mesh);
}

void CurvedTextSubMeshPart::UpdateSubMesh(bool tessellate, bool curve) {
  auto part = GetComponent<MeshTextPart>();
  if (!part || !part->Mesh()) return;
  auto warp = ComponentUtil::GetOrAddOn<CurvedGraphicWarp>(this);
  // The stored mesh is reused only in play mode and once it exists. Otherwise the part is divided
  // anew, even if the caller asked only for bending.
  if (!tessellate && curvedMesh && vertices && Application::IsPlaying()) {
    if (curve) Bend(curvedMesh, *warp, *vertices);
  } else {
    curvedMesh = Tessellated(part->Mesh(), *warp, vertices);
  }
  part->GetCanvasRenderer()->SetMesh(curvedMesh);
}

void CurvedTextMeshWarp::OnEnable() {
  FindParts();
  if (!text) return;
  text->DirtyMaterial.AddListener(this, &CurvedTextMeshWarp::MarkDirty);
  MeshText::TextChanged().AddListener(this, &CurvedTextMeshWarp::OnTextChanged);
}
void CurvedTextMeshWarp::OnDisable() {
  if (text) text->DirtyMaterial.RemoveListener(this, &CurvedTextMeshWarp::MarkDirty);
  MeshText::TextChanged().RemoveListener(this, &CurvedTextMeshWarp::OnTextChanged);
}

void CurvedTextMeshWarp::OnTextChanged(const Ref<Object>& changed) {
  // The event is shared by all mesh texts, so changes of others are filtered out.
  if (changed == text) tessellationRequired = true;
}

void CurvedTextMeshWarp::FindParts() {
  text = GetComponent<MeshText>();
  if (!text) return;
  warp = GetComponent<CurvedGraphicWarp>();
  settings = GetComponentInParent<CurvedCanvas>();
  FindSubMeshes();
}

void CurvedTextMeshWarp::FindSubMeshes() {
  for (auto& part : text->SubMeshes()) {
    auto driver = ComponentUtil::GetOrAddOn<CurvedTextSubMeshPart>(part);
    // FindSubMeshes runs again with each rebuild, so drivers already listed are skipped.
    if (std::find(parts.begin(), parts.end(), driver) == parts.end()) parts.push_back(driver);
  }
}

Vector3 CurvedTextMeshWarp::CanvasPosition() const {
  // Measured in the canvas's space, so moving the canvas together with its text does not count as
  // a change.
  return settings->GetTransform()->InverseTransformPoint(GetTransform()->Position());
}
Vector3 CurvedTextMeshWarp::CanvasUp() const {
  return settings->GetTransform()->InverseTransformDirection(GetTransform()->Up());
}

void CurvedTextMeshWarp::WatchPlace() {
  if (GetRectTransform()->Rect().Size() != savedSize || settings->GetTransform()->LocalScale() != savedScale) {
    tessellationRequired = true;
  } else if (!CurveMath::AlmostEqual(CanvasPosition(), savedPosition, 0.01) ||
             !CurveMath::AlmostEqual(CanvasUp(), savedUp, 0.01)) {
    curvingRequired = true;
  }
}

void CurvedTextMeshWarp::SavePlace() {
  savedSize = GetRectTransform()->Rect().Size();
  savedUp = CanvasUp();
  savedPosition = CanvasPosition();
}

void CurvedTextMeshWarp::LateUpdate() {
  if (!text) return FindParts();
  if (!settings) settings = GetComponentInParent<CurvedCanvas>();
  if (!settings) return;  // without a bent canvas, the text stays flat
  WatchPlace();
  const bool isUpToDate = !ForceRebuild && !tessellationRequired && curvedMesh && vertices;
  if (!isUpToDate || (curvingRequired && !Application::IsPlaying())) RebuildText();
  // RebuildText leaves curvingRequired set, so after MarkDirty the new mesh is also bent in the
  // same frame.
  if (curvingRequired) CurveAgain();
  text->GetCanvasRenderer()->SetMesh(curvedMesh);
}

void CurvedTextMeshWarp::RebuildText() {
  text->RenderMode = Renders;
  text->ForceMeshUpdate();
  curvedMesh = Tessellated(text->Mesh(), *warp, vertices);
  text->RenderMode = DoesNotRender;
  // Cleared after ForceMeshUpdate, since a TextChanged event raised during it would set
  // tessellationRequired again.
  tessellationRequired = ForceRebuild = false;
  SavePlace();
  // Saved here and not in SavePlace, because a new scale calls for a rebuild and bending alone
  // must not hide it.
  savedScale = settings->GetTransform()->LocalScale();
  FindSubMeshes();
  for (auto& part : parts) {
    if (part) part->UpdateSubMesh(true, false);
  }
}

void CurvedTextMeshWarp::CurveAgain() {
  warp->TessellationRequired = false;
  Bend(curvedMesh, *warp, *vertices);
  curvingRequired = false;
  SavePlace();
  for (auto& part : parts) {
    if (part) part->UpdateSubMesh(false, true);
  }
}

}  // namespace game
