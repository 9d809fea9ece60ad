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

void GraphicRaycaster::Raycast(PointerEventData& data, std::vector<RaycastResult>& results) {
  Ref<Canvas> canvas = GetComponent<Canvas>();
  if (!canvas || !canvas->IsActive()) return;
  Ref<Camera> camera = canvas->EventCamera();
  for (auto& graphic : GraphicRegistry::GraphicsFor(canvas)) {
    if (!graphic->RaycastTarget || graphic->Depth() < 0) continue;
    if (!RectTransformUtility::RectangleContainsScreenPoint(graphic->GetRectTransform(), data.Position, camera))
      continue;
    if (!graphic->Raycast(data.Position, camera)) continue;
    float distance = camera ? camera->WorldToScreenPoint(graphic->GetTransform()->Position()).Z : 0;
    results.push_back({graphic->GetGameObject(), this, graphic->Depth(), canvas->DrawnSortingOrder(), distance});
  }
}

}  // namespace platform
