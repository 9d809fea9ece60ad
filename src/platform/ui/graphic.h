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

/// Something visible on a canvas. It belongs to the nearest canvas at or above its object.
///
/// A subclass builds its mesh in `OnPopulateMesh`, which runs in the canvas step of the frame after `SetVerticesDirty`.
/// Subclasses write `platform::Color` and `platform::Material`.
class Graphic : public UIBehaviour {
  platform::Color color = platform::Color::White;
  Ref<platform::Material> material;

 public:
  using Requires = Needs<CanvasRenderer>;
  bool RaycastTarget = true;  // the pointer can hit it
  FIELDS(UIBehaviour, color, material, RaycastTarget)

  platform::Color Color() const { return color; }
  virtual void SetColor(const platform::Color& value);
  Ref<platform::Material> Material() const;                        // the common one unless another was set
  virtual void SetMaterial(const Ref<platform::Material>& value);  // never copied; none: the common one
  virtual Ref<Texture> MainTexture() const;                        // white unless a subclass has one

  Ref<Canvas> GetCanvas() const;
  Ref<CanvasRenderer> GetCanvasRenderer() const;
  int Depth() const { return depth; }  // place among all that is drawn; -1 until a canvas update has drawn it

  /// Whether the pointer meets it at a point inside of its rectangle: masks, clips and canvas groups have a say.
  virtual bool Raycast(const Vector2& screenPoint, const Ref<Camera>& camera) const;

  virtual void SetAllDirty();
  virtual void SetVerticesDirty();  // the events fire inside of these calls
  virtual void SetMaterialDirty();
  virtual void SetLayoutDirty();
  EngineEvent<> DirtyVertices, DirtyMaterial;

  virtual void OnPopulateMesh(VertexHelper& mesh);  // a quad in its colour
  virtual void UpdateMaterial();                    // gives material and texture to the renderer

  // Canvases do not snap to pixels: both give back what they get.
  Rect GetPixelAdjustedRect() const;
  Vector2 PixelAdjustPoint(const Vector2& point) const { return point; }

  void OnEnable() override;
  void OnDisable() override;
  void OnTransformParentChanged() override;
  void OnDidApplyAnimationProperties() override { SetAllDirty(); }
  void OnRectTransformDimensionsChange() override;

 protected:
  virtual void UpdateGeometry();  // mesh, effects, renderer

 private:
  friend class Canvas;
  friend struct CanvasUpdate;
  friend struct GraphicRegistry;
  void Rebuild();
  void JoinCanvas(const Ref<Canvas>& next);

  Ref<Canvas> canvas;  // with which it is registered
  std::size_t placeInCanvas = 0;
  mutable Ref<CanvasRenderer> renderer;
  int depth = -1;
  bool isRegistered = false, hasDirtyVertices = false, hasDirtyMaterial = false;
};

/// The graphics of each canvas.
struct GraphicRegistry {
  static std::vector<Ref<Graphic>> GraphicsFor(const Ref<Canvas>& canvas);  // in order of registration
};

}  // namespace platform
