#include "platform/ui/raycaster.h"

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

const std::vector<GraphicRaycaster::Box>& GraphicRaycaster::Boxes(const Ref<Canvas>& canvas) {
  if (seenChanges == RectTransform::Changes() && seenGraphics == canvas->GraphicsVersion()) return boxes;
  seenChanges = RectTransform::Changes();
  seenGraphics = canvas->GraphicsVersion();
  boxes.clear();
  for (auto& graphic : GraphicRegistry::GraphicsFor(canvas)) {
    auto corners = graphic->GetRectTransform()->GetWorldCorners();
    Box box{graphic, static_cast<Vector2>(corners[0]), static_cast<Vector2>(corners[0])};
    for (const Vector3& corner : corners) {
      box.Min = Vector2::Min(box.Min, static_cast<Vector2>(corner));
      box.Max = Vector2::Max(box.Max, static_cast<Vector2>(corner));
    }
    boxes.push_back(box);
  }
  return boxes;
}

void GraphicRaycaster::Raycast(PointerEventData& data, std::vector<RaycastResult>& results) {
  Ref<Canvas> canvas = GetComponent<Canvas>();
  if (!canvas || !canvas->IsActive()) return;
  Ref<Camera> camera = canvas->EventCamera();
  std::vector<Ref<Graphic>> near;  // those that can lie under the pointer; without a camera it points along z
  for (const Box& box : Boxes(canvas)) {
    Vector2 point = data.Position;
    if (camera || (point.X >= box.Min.X && point.X <= box.Max.X && point.Y >= box.Min.Y && point.Y <= box.Max.Y)) {
      near.push_back(box.Owner);
    }
  }
  for (auto& graphic : near) {
    if (!graphic || !graphic->RaycastTarget || graphic->Depth() < 0) continue;
    if (!RectTransformUtility::RectangleContainsScreenPoint(graphic->GetRectTransform(), data.Position, camera))
      continue;
    if (!graphic->Raycast(data.Position, camera)) continue;
    float distance = camera ? camera->WorldToScreenPoint(graphic->GetTransform()->Position()).Z : 0;
    results.push_back({graphic->GetGameObject(), this, graphic->Depth(), canvas->DrawnSortingOrder(), distance});
  }
}

}  // namespace platform
