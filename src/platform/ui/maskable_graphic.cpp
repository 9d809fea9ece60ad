/*
 * Passes a clip rectangle to the renderer and keeps the pointer from hitting a graphic where that
 * rectangle or a mask hides it.
 */
#include "platform/ui/maskable_graphic.h"

#include "platform/graphics/camera.h"
#include "platform/ui/canvas.h"
#include "platform/ui/rect_transform.h"

namespace platform {

void MaskableGraphic::SetClipRect(const Rect& rect, bool valid) {
  Ref<CanvasRenderer> renderer = GetCanvasRenderer();
  if (valid) {
    renderer->EnableRectClipping(rect);
  } else {
    renderer->DisableRectClipping();
  }
}

bool MaskableGraphic::Raycast(const Vector2& screenPoint, const Ref<Camera>& camera) const {
  if (!Graphic::Raycast(screenPoint, camera)) return false;
  for (auto& mask : GetComponentsInParent<Mask>()) {
    // Each enabled mask that is found must contain the point, so nested masks leave only their
    // common area.
    if (mask->Enabled() &&
        !RectTransformUtility::RectangleContainsScreenPoint(mask->GetRectTransform(), screenPoint, camera))
      return false;
  }
  Ref<CanvasRenderer> renderer = GetCanvasRenderer();
  if (!renderer->HasRectClipping()) return true;
  Ref<Canvas> canvas = GetCanvas();
  Vector2 point;
  // The clip rectangle is in the space of the root canvas, so the point is converted to that space
  // first. Without a canvas this is impossible and counts as a miss.
  return canvas &&
         RectTransformUtility::ScreenPointToLocalPointInRectangle(canvas->RootCanvas()->GetRectTransform(), screenPoint,
                                                                  camera, point) &&
         renderer->ClipRect().Contains(point);
}

}  // namespace platform
