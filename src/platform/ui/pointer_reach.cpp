/*
 * Puts a test pointer at the middle of the object's rectangle, raycasts there and accepts the
 * object if the front result lies in its hierarchy.
 */
#include "platform/ui/pointer_reach.h"

#include "platform/core/game_object.h"
#include "platform/graphics/camera.h"
#include "platform/ui/canvas.h"
#include "platform/ui/event_system.h"
#include "platform/ui/rect_transform.h"

namespace platform {

bool PointerReach::Includes(const GameObject& object) {
  const Ref<EventSystem> system = EventSystem::Current();
  const auto canvas = object.GetComponentInParent<Canvas>();
  const auto rect = object.GetComponent<RectTransform>();
  // Without one of these three nothing can be tested, so the object counts as reachable, as it
  // does when the raycast hits nothing.
  if (!system || !canvas || !rect) return true;
  const Vector3 middle = rect->TransformPoint(rect->Rect().Center());
  const Ref<Camera> camera = canvas->EventCamera();
  PointerEventData pointer(system);
  pointer.Position = static_cast<Vector2>(camera ? camera->WorldToScreenPoint(middle) : middle);
  std::vector<RaycastResult> under;
  system->RaycastAll(pointer, under);
  return under.empty() || under.front().GameObject->GetTransform()->IsChildOf(object.GetTransform());
}

}  // namespace platform
