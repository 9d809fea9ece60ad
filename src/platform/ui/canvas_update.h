#pragma once

#include "platform/core/ref.h"

namespace platform {

class Canvas;
class Graphic;
class RectTransform;
class ScrollRect;

/// Collects the work for the canvas step of the frame. Only for files in this folder.
struct CanvasUpdate {
  static void Add(Canvas& canvas);
  static void Remove(Canvas& canvas);
  static void Add(ScrollRect& view);
  static void Remove(ScrollRect& view);
  static void OrderChanged();              // graphics were added, removed or moved
  static void AddDirty(Graphic& graphic);  // its mesh or material must be updated
  static void AddDirty(const Ref<RectTransform>& layoutRoot);

  static void PlaceCanvases();  // places canvases that follow the screen or a camera
  static void MoveScrollViews();
  static void Run();  // updates layout, clipping, meshes and drawing order

 private:
  static void NumberGraphics();
};

}  // namespace platform
