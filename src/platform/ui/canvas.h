#pragma once

#include <algorithm>

#include "platform/core/geometry.h"
#include "platform/ui/ui_behaviour.h"

namespace platform {

class Camera;
class Graphic;

enum class RenderMode { ScreenSpaceOverlay, ScreenSpaceCamera, WorldSpace };

/// Draws the graphics below it, except those below an inner canvas. If the canvas is disabled, its graphics are hidden
/// and ignore the pointer.
///
/// A root canvas in overlay mode covers the screen, and one unit of the world is one pixel. In camera mode, the canvas
/// fills the view at `PlaneDistance` in front of its camera; without a camera, it works as in overlay mode. In world
/// mode, the canvas keeps its own position. Changes take effect in the next canvas step of the frame, or with
/// `ForceUpdateCanvases`.
class Canvas : public UIBehaviour {
 public:
  platform::RenderMode RenderMode = platform::RenderMode::ScreenSpaceOverlay;
  Ref<Camera> WorldCamera;
  float PlaneDistance = 100;
  float ScaleFactor = 1;
  float ReferencePixelsPerUnit = 100;
  bool OverrideSorting = false;  // an inner canvas then uses its own `SortingOrder`
  int SortingOrder = 0;          // a canvas with a higher value is in front
  std::string SortingLayerName = "Default";
  int AdditionalShaderChannels = 0;  // bits: 1 and 2 for more texture coordinates, 8 for normals, 16 for tangents
  FIELDS(UIBehaviour, RenderMode, WorldCamera, PlaneDistance, ScaleFactor, ReferencePixelsPerUnit, OverrideSorting,
         SortingOrder, SortingLayerName, AdditionalShaderChannels)

  static std::vector<Ref<Canvas>> Roots();  // enabled root canvases, in drawing order
  bool IsRootCanvas() const { return RootCanvas() == this; }
  Ref<Canvas> RootCanvas() const;   // the outermost canvas; inner ones use its mode, camera and scale
  Rect PixelRect() const;           // in pixels of the screen
  Ref<Camera> EventCamera() const;  // camera for pointer positions; null in overlay mode
  /// Returns the order of the outer canvas, unless this is a root canvas or `OverrideSorting` is set.
  int DrawnSortingOrder() const;

  std::uint32_t GraphicsVersion() const { return graphicsVersion; }  // changes when graphics are added or removed

  static void ForceUpdateCanvases();                       // updates layout, meshes and drawing order at once
  static Ref<Canvas> NearestTo(const GameObject& object);  // nearest canvas on the object or above

  void Awake() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;

 protected:
  bool IsSingle() const override { return true; }

 private:
  friend class Graphic;
  friend struct CanvasUpdate;
  friend struct GraphicRegistry;
  void Place();  // fits a root canvas to the screen or to its camera
  void RehomeGraphics();

  std::vector<Ref<Graphic>> graphics;  // in order of registration; null for removed graphics
  std::uint32_t graphicsVersion = 1;
  platform::RenderMode placedMode = platform::RenderMode::ScreenSpaceOverlay;
  bool isLeaving = false;  // while the canvas is being destroyed, `NearestTo` ignores it
};

/// Scales the root canvas on the same object to the height for which it was designed. A small screen gets more units
/// instead, because smaller texts would be unreadable. A narrow screen does not, because the content would not fit.
class CanvasScaler : public UIBehaviour {
 public:
  static constexpr float SmallestFactor = 0.8f;
  static constexpr float SmallestShare = 5.0f / 6;  // of the width and height for which it was designed
  Vector2 ReferenceResolution{800, 600};
  FIELDS(UIBehaviour, ReferenceResolution)

  float FactorFor(const Vector2& pixels) const {
    const Vector2 largest = pixels / (ReferenceResolution * SmallestShare);
    return std::min({std::max(pixels.Y / ReferenceResolution.Y, SmallestFactor), largest.X, largest.Y});
  }
};

}  // namespace platform
