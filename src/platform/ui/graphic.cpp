/*
 * Connects a graphic with its canvas and keeps its mesh and material up to date. Changes only set
 * flags and queue the graphic once; the canvas step later calls `Rebuild`, which builds the mesh,
 * lets the effects modify it and hands the result to the renderer. Enabling or moving the graphic
 * registers it with the nearest canvas and marks everything as changed, while disabling it removes
 * the registration and clears the renderer.
 */
#include "platform/ui/graphic.h"

#include "platform/core/game_object.h"
#include "platform/graphics/material.h"
#include "platform/graphics/shader.h"
#include "platform/graphics/texture.h"
#include "platform/ui/canvas.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/canvas_update.h"
#include "platform/ui/layout_rebuilder.h"
#include "platform/ui/mesh_effect.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/vertex_helper.h"

namespace platform {

static const std::string commonShader = Shader::Define(
    {.Name = "UI/Common",
     .Queue = 3000,
     .Properties = {{"_MainTex", PropertyKind::Texture}, {"_Color", PropertyKind::Color, Color::White}}});
static PerRun<Ref<Material>> commonMaterial;

Ref<Material> Graphic::Material() const {
  if (material) return material;
  // Created on first use and then shared by the graphics that have no material of their own.
  if (!*commonMaterial) commonMaterial = New<platform::Material>(Shader::Find(commonShader));
  return commonMaterial;
}

void Graphic::SetMaterial(const Ref<platform::Material>& value) {
  if (material == value) return;
  material = value;
  SetMaterialDirty();
}

void Graphic::SetColor(const platform::Color& value) {
  if (color.Equals(value)) return;
  color = value;
  SetVerticesDirty();
}

Ref<Texture> Graphic::MainTexture() const { return Texture2D::White(); }

// The stored canvas is valid only while the graphic is registered; otherwise the hierarchy is
// searched on each call.
Ref<Canvas> Graphic::GetCanvas() const { return isRegistered ? canvas : Canvas::NearestTo(*GetGameObject()); }

Ref<CanvasRenderer> Graphic::GetCanvasRenderer() const {
  if (!renderer) renderer = GetComponent<CanvasRenderer>();
  if (!renderer) renderer = GetGameObject()->AddComponent<CanvasRenderer>();
  return renderer;
}

void Graphic::JoinCanvas(const Ref<Canvas>& next) {
  if (canvas == next) return;
  if (canvas) {
    // Leaves a gap instead of erasing the entry, so the stored places of the other graphics stay
    // correct.
    canvas->graphics[placeInCanvas] = nullptr;
    ++canvas->graphicsVersion;
  }
  canvas = next;
  // The old number belongs to the former place in the drawing order; -1 lasts until the next
  // numbering.
  depth = -1;
  if (canvas) {
    auto& graphics = canvas->graphics;
    if (graphics.size() == graphics.capacity()) {  // removes the gaps before the list grows
      std::erase(graphics, nullptr);
      // Closing the gaps has shifted the entries, so each graphic must learn its new place. With
      // places 0, 2 and 5 in use, they become 0, 1 and 2.
      for (std::size_t i = 0; i < graphics.size(); ++i) graphics[i]->placeInCanvas = i;
      // Reserving twice the remaining size keeps this clean-up rare. It never shrinks the list.
      graphics.reserve(2 * graphics.size());
    }
    placeInCanvas = graphics.size();
    graphics.push_back(this);
    ++canvas->graphicsVersion;
  }
  CanvasUpdate::OrderChanged();
}

std::vector<Ref<Graphic>> GraphicRegistry::GraphicsFor(const Ref<Canvas>& canvas) {
  if (!canvas) return {};
  std::vector<Ref<Graphic>> present;
  for (auto& graphic : canvas->graphics) {
    if (graphic) present.push_back(graphic);
  }
  return present;
}

void Graphic::OnEnable() {
  isRegistered = true;
  JoinCanvas(Canvas::NearestTo(*GetGameObject()));
  SetAllDirty();
}

void Graphic::OnDisable() {
  isRegistered = false;
  JoinCanvas(nullptr);
  if (renderer) renderer->Clear();
  renderer = nullptr;
  // Calls the rebuilder directly, because `SetLayoutDirty` does nothing for an inactive graphic.
  LayoutRebuilder::MarkLayoutForRebuild(GetRectTransform());
}

void Graphic::OnTransformParentChanged() {
  if (!isRegistered) return;
  JoinCanvas(Canvas::NearestTo(*GetGameObject()));
  SetAllDirty();
}

void Graphic::OnRectTransformDimensionsChange() {
  SetVerticesDirty();
  // Sizes set by a running layout must not request yet another layout. The mesh still has to
  // follow the new size.
  if (!LayoutRebuilder::IsRunning()) SetLayoutDirty();
}

void Graphic::SetAllDirty() {
  SetLayoutDirty();
  SetVerticesDirty();
  SetMaterialDirty();
}

void Graphic::SetLayoutDirty() {
  if (IsActive()) LayoutRebuilder::MarkLayoutForRebuild(GetRectTransform());
}

void Graphic::SetVerticesDirty() {
  if (!IsActive()) return;
  // The graphic is already queued if either flag is set, so this check must come before the flag
  // changes. The event below is still sent on every call.
  if (!hasDirtyVertices && !hasDirtyMaterial) CanvasUpdate::AddDirty(*this);
  hasDirtyVertices = true;
  DirtyVertices.Invoke();
}

void Graphic::SetMaterialDirty() {
  if (!IsActive()) return;
  if (!hasDirtyVertices && !hasDirtyMaterial) CanvasUpdate::AddDirty(*this);
  hasDirtyMaterial = true;
  DirtyMaterial.Invoke();
}

void Graphic::Rebuild() {
  // Both flags are cleared before any work, so a change made during the rebuild queues the graphic
  // again.
  bool hadDirtyVertices = std::exchange(hasDirtyVertices, false);
  bool hadDirtyMaterial = std::exchange(hasDirtyMaterial, false);
  if (!IsActive()) return;  // OnEnable marks everything as changed
  if (hadDirtyVertices) UpdateGeometry();
  // Building the mesh runs code of subclasses and effects, which may have disabled the graphic.
  if (hadDirtyMaterial && IsActive()) UpdateMaterial();
}

void Graphic::UpdateGeometry() {
  VertexHelper mesh;
  OnPopulateMesh(mesh);
  auto& components = GetGameObject()->Components();
  // Uses an index and reads the size anew each time, because an effect may change the component
  // list. Effects apply in component order, each to the result of the one before.
  for (std::size_t i = 0; i < components.size(); ++i) {
    if (!components[i]->Class().Is(ClassOf<BaseMeshEffect>())) continue;
    auto& effect = static_cast<BaseMeshEffect&>(*components[i]);
    if (effect.IsActive()) effect.ModifyMesh(mesh);
  }
  // If an effect has disabled the graphic, its renderer was cleared and must not receive a mesh
  // again.
  if (IsActive()) GetCanvasRenderer()->SetMesh(std::move(mesh));
}

void Graphic::OnPopulateMesh(VertexHelper& mesh) {
  Rect rect = GetPixelAdjustedRect();
  mesh.Clear();
  mesh.AddRect(rect, {0, 0, 1, 1}, Color32(color));
}

void Graphic::UpdateMaterial() { GetCanvasRenderer()->SetMaterial(Material(), MainTexture()); }

Rect Graphic::GetPixelAdjustedRect() const { return GetRectTransform()->Rect(); }

bool Graphic::Raycast(const Vector2& screenPoint, const Ref<Camera>& camera) const {
  return CanvasGroup::LetsPointerHit(*GetGameObject());
}

void BaseMeshEffect::OnEnable() {
  if (auto graphic = GetComponent<Graphic>()) graphic->SetVerticesDirty();
}
// The qualified call runs this class's version even if a subclass overrides `OnEnable`. The mesh
// is rebuilt, this time without the disabled effect.
void BaseMeshEffect::OnDisable() { BaseMeshEffect::OnEnable(); }
void BaseMeshEffect::OnDidApplyAnimationProperties() { BaseMeshEffect::OnEnable(); }

}  // namespace platform
