#pragma once

#include <algorithm>

#include "platform/core/geometry.h"
#include "platform/ui/ui_behaviour.h"

namespace platform {

class Camera;
class Graphic;

enum class RenderMode { ScreenSpaceOverlay, ScreenSpaceCamera, WorldSpace };

/// Carries the graphics below it, up to the next canvas. While it is disabled they are neither seen nor hit.
///
/// A root canvas in overlay mode covers the screen, one unit of the world being one pixel; in camera mode it stands
/// `PlaneDistance` before its camera and fills the view, and without a camera it behaves like overlay; in world mode it
/// keeps its own place. Written fields take effect with the next user interface step of the frame, or with
/// `ForceUpdateCanvases`.
class Canvas : public UIBehaviour {
 public:
  platform::RenderMode RenderMode = platform::RenderMode::ScreenSpaceOverlay;
  Ref<Camera> WorldCamera;
  float PlaneDistance = 100;
  float ScaleFactor = 1;
  float ReferencePixelsPerUnit = 100;
  bool OverrideSorting = false;  // a canvas inside of another has its own `SortingOrder`
  int SortingOrder = 0;          // higher ones lie in front
  std::string SortingLayerName = "Default";
  int AdditionalShaderChannels = 0;  // bits: 1 and 2 further texture coordinates, 8 normal, 16 tangent
  FIELDS(UIBehaviour, RenderMode, WorldCamera, PlaneDistance, ScaleFactor, ReferencePixelsPerUnit, OverrideSorting,
         SortingOrder, SortingLayerName, AdditionalShaderChannels)

  static std::vector<Ref<Canvas>> Roots();  // the enabled ones, in the order in which they are drawn
  bool IsRootCanvas() const { return RootCanvas() == this; }
  Ref<Canvas> RootCanvas() const;   // the outermost one; those inside of it take over its mode, camera and scale
  Rect PixelRect() const;           // in pixels of the screen
  Ref<Camera> EventCamera() const;  // through which the pointer sees it: none for overlay
  int DrawnSortingOrder() const;    // its own when it is a root or overrides sorting, else that of the canvas around it

  std::uint32_t GraphicsVersion() const { return graphicsVersion; }  // another number when graphics joined or left

  static void ForceUpdateCanvases();                       // layout, meshes and order of drawing, at once
  static Ref<Canvas> NearestTo(const GameObject& object);  // at or above it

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
  void Place();  // on the screen or before its camera
  void RehomeGraphics();

  std::vector<Ref<Graphic>> graphics;  // in order of registration; none where one has left
  std::uint32_t graphicsVersion = 1;
  platform::RenderMode placedMode = platform::RenderMode::ScreenSpaceOverlay;
  bool isLeaving = false;  // being destroyed: nobody finds it any longer
};

/// Scales the root canvas on its object, so that the canvas keeps the height for which it was designed. Small screens
/// get fewer units, so that texts can be read, but never less than 5/6 of the width and height: nothing would fit.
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
