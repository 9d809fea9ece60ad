#pragma once

#include "platform/core/ref.h"

namespace platform {

class Canvas;
class Graphic;
class RectTransform;
class ScrollRect;

/// What waits for the canvas step of the frame. For the files of this folder.
struct CanvasUpdate {
  static void Add(Canvas& canvas);
  static void Remove(Canvas& canvas);
  static void Add(ScrollRect& view);
  static void Remove(ScrollRect& view);
  static void OrderChanged();              // graphics came, went or changed places
  static void AddDirty(Graphic& graphic);  // its mesh or its material
  static void AddDirty(const Ref<RectTransform>& layoutRoot);

  static void PlaceCanvases();  // those that follow the screen or a camera
  static void MoveScrollViews();
  static void Run();  // layout, clips, meshes, order of drawing

 private:
  static void NumberGraphics();
};

}  // namespace platform
