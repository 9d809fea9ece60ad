/*
 * Finds a canvas's graphics under a pointer in two passes: cached screen boxes discard those that
 * are elsewhere, then exact tests on the rectangle and on the graphic itself decide about the
 * rest. The cache depends on the camera's view, its pixel rectangle and two change counters, and
 * is rebuilt as a whole when one of them differs. Hits are appended without sorting.
 */
#include "platform/ui/raycaster.h"

#include <cstring>
#include <limits>

#include "platform/core/game_object.h"
#include "platform/graphics/camera.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphic.h"
#include "platform/ui/rect_transform.h"

namespace platform {

Ref<Camera> GraphicRaycaster::EventCamera() const {
  Ref<Canvas> canvas = GetComponent<Canvas>();
  return canvas ? canvas->EventCamera() : nullptr;
}

// Returns the areas of the screen where the graphics are, because most graphics are not near the pointer. The areas are
// only calculated again after a graphic or the camera has changed.
const std::vector<GraphicRaycaster::Box>& GraphicRaycaster::Boxes(const Ref<Canvas>& canvas,
                                                                  const Ref<Camera>& camera) {
  Matrix4x4 view = camera ? camera->ProjectionMatrix() * camera->WorldToCameraMatrix() : Matrix4x4::Identity;
  Rect pixels = camera ? camera->PixelRect() : Rect();
  // Compares the bytes of the matrix, so even the smallest camera movement rebuilds the boxes.
  bool isSameView = std::memcmp(&view, &seenView, sizeof view) == 0 && pixels == seenPixels;
  if (isSameView && seenChanges == RectTransform::Changes() && seenGraphics == canvas->GraphicsVersion()) return boxes;
  seenView = view;
  seenPixels = pixels;
  seenChanges = RectTransform::Changes();
  seenGraphics = canvas->GraphicsVersion();
  boxes.clear();
  for (auto& graphic : GraphicRegistry::GraphicsFor(canvas)) {
    constexpr float everywhere = std::numeric_limits<float>::infinity(), rounding = 1;
    Box box{graphic, {everywhere, everywhere}, {-everywhere, -everywhere}};
    for (const Vector3& corner : graphic->GetRectTransform()->GetWorldCorners()) {
      Vector2 point = static_cast<Vector2>(corner);
      if (camera) {
        Vector4 seen = view * Vector4(corner, 1);
        if (seen.W <= 0) {  // behind the camera: the graphic can be anywhere on the screen
          box.Min = {-everywhere, -everywhere};
          box.Max = {everywhere, everywhere};
          break;
        }
        // Maps -1 to 1 onto the pixels: with a left edge of 0 and a width of 800, X / W = 0.5
        // gives 800 * 1.5 * 0.5 = 600.
        point = pixels.Position() + pixels.Size() * (Vector2(seen.X, seen.Y) / seen.W + Vector2::One) * 0.5f;
      }
      // The margin keeps rounding from discarding a graphic that the exact test would accept.
      box.Min = Vector2::Min(box.Min, point - Vector2::One * rounding);
      box.Max = Vector2::Max(box.Max, point + Vector2::One * rounding);
    }
    boxes.push_back(box);
  }
  return boxes;
}

void GraphicRaycaster::Raycast(PointerEventData& data, std::vector<RaycastResult>& results) {
  Ref<Canvas> canvas = GetComponent<Canvas>();
  if (!canvas || !canvas->IsActive()) return;
  Ref<Camera> camera = canvas->EventCamera();
  // The candidates are copied, so that the calls below do not run while iterating over `boxes`,
  // which another Raycast could clear.
  std::vector<Ref<Graphic>> near;
  Vector2 point = data.Position;
  for (const Box& box : Boxes(canvas, camera)) {
    if (point.X >= box.Min.X && point.X <= box.Max.X && point.Y >= box.Min.Y && point.Y <= box.Max.Y) {
      near.push_back(box.Owner);
    }
  }
  for (auto& graphic : near) {
    if (!graphic || !graphic->RaycastTarget || graphic->Depth() < 0) continue;
    const Vector3 scale = graphic->GetTransform()->LossyScale();
    if (scale.X == 0 || scale.Y == 0) continue;  // such a graphic is invisible, but would be hit everywhere
    if (!RectTransformUtility::RectangleContainsScreenPoint(graphic->GetRectTransform(), data.Position, camera))
      continue;
    if (!graphic->Raycast(data.Position, camera)) continue;
    float distance = camera ? camera->WorldToScreenPoint(graphic->GetTransform()->Position()).Z : 0;
    results.push_back({graphic->GetGameObject(), this, graphic->Depth(), canvas->DrawnSortingOrder(), distance});
  }
}

}  // namespace platform
