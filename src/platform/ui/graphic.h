#pragma once

#include "platform/core/color.h"
#include "platform/core/engine_event.h"
#include "platform/core/geometry.h"
#include "platform/ui/canvas_renderer.h"
#include "platform/ui/ui_behaviour.h"

namespace platform {

class Camera;
class Canvas;
class Material;
class Texture;
class VertexHelper;

/// Base class for everything that a canvas shows. A graphic belongs to the nearest canvas on its object or above.
///
/// A subclass builds its mesh in `OnPopulateMesh`. This function runs in the canvas step of the frame after a call of
/// `SetVerticesDirty`. Subclasses write `platform::Color` and `platform::Material`, because `Color` and `Material` are
/// functions here.
class Graphic : public UIBehaviour {
  platform::Color color = platform::Color::White;
  Ref<platform::Material> material;

 public:
  using Requires = Needs<CanvasRenderer>;
  bool RaycastTarget = true;  // the pointer can hit this graphic
  FIELDS(UIBehaviour, color, material, RaycastTarget)

  platform::Color Color() const { return color; }
  virtual void SetColor(const platform::Color& value);
  Ref<platform::Material> Material() const;  // default: a material that all graphics share
  /// Does not copy the material; null restores the default.
  virtual void SetMaterial(const Ref<platform::Material>& value);
  virtual Ref<Texture> MainTexture() const;  // white, unless a subclass returns another texture

  Ref<Canvas> GetCanvas() const;
  Ref<CanvasRenderer> GetCanvasRenderer() const;
  int Depth() const { return depth; }  // position in the drawing order; -1 until the first canvas update

  /// Whether the pointer hits the graphic at a point inside its rectangle. Masks, clipping and canvas groups can
  /// prevent this.
  virtual bool Raycast(const Vector2& screenPoint, const Ref<Camera>& camera) const;

  virtual void SetAllDirty();
  virtual void SetVerticesDirty();  // calls `DirtyVertices` at once, as SetMaterialDirty calls `DirtyMaterial`
  virtual void SetMaterialDirty();
  virtual void SetLayoutDirty();
  EngineEvent<> DirtyVertices, DirtyMaterial;

  virtual void OnPopulateMesh(VertexHelper& mesh);  // builds a rectangle in the graphic's colour
  virtual void UpdateMaterial();                    // passes material and texture to the renderer

  // Canvases do not snap to pixels, so these functions change nothing.
  Rect GetPixelAdjustedRect() const;
  Vector2 PixelAdjustPoint(const Vector2& point) const { return point; }

  void OnEnable() override;
  void OnDisable() override;
  void OnTransformParentChanged() override;
  void OnDidApplyAnimationProperties() override { SetAllDirty(); }
  void OnRectTransformDimensionsChange() override;

 protected:
  virtual void UpdateGeometry();  // builds the mesh, applies its effects, and passes it to the renderer

 private:
  friend class Canvas;
  friend struct CanvasUpdate;
  friend struct GraphicRegistry;
  void Rebuild();
  void JoinCanvas(const Ref<Canvas>& next);

  Ref<Canvas> canvas;  // canvas with which the graphic is registered
  std::size_t placeInCanvas = 0;
  mutable Ref<CanvasRenderer> renderer;
  int depth = -1;
  bool isRegistered = false, hasDirtyVertices = false, hasDirtyMaterial = false;
};

/// Finds the graphics of a canvas.
struct GraphicRegistry {
  static std::vector<Ref<Graphic>> GraphicsFor(const Ref<Canvas>& canvas);  // in order of registration
};

}  // namespace platform
