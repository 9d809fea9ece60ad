/*
 * Converts objects into screen points and simulates the mouse there. Click and Drag move the
 * pointer before they press, so that the press happens at the target's point.
 */
#include "platform/ui/testing.h"

#include "platform/core/game_object.h"
#include "platform/graphics/camera.h"
#include "platform/machine/testing.h"
#include "platform/ui/canvas.h"
#include "platform/ui/frame_steps.h"
#include "platform/ui/rect_transform.h"

namespace platform {

Vector2 ScreenPointOf(const Ref<Object>& target) {
  auto* component = dynamic_cast<Component*>(target.Pointer());
  GameObject& object = component ? *component->GetGameObject() : Cast<GameObject>(*target);
  Vector3 place = object.GetTransform()->Position();
  // The position is that of the pivot, which can lie on an edge, so a rectangle uses its centre
  // instead.
  if (auto rect = object.GetComponent<RectTransform>()) place = rect->TransformPoint(rect->Rect().Center());
  Ref<Canvas> canvas = Canvas::NearestTo(object);
  Ref<Camera> camera = canvas ? canvas->EventCamera() : Camera::Main();
  // Without a camera, the world position itself counts as the screen point.
  return static_cast<Vector2>(camera ? camera->WorldToScreenPoint(place) : place);
}

void MoveTo(const Ref<Object>& target) {
  Vector2 point = ScreenPointOf(target);
  MovePointer(point.X, point.Y);
}

void Click(const Ref<Object>& target, int button, int count) {
  MoveTo(target);
  for (int i = 0; i < count; ++i) {
    PressMouse(button);
    ReleaseMouse(button);
  }
}

void Drag(const Ref<Object>& from, const Ref<Object>& to, int button) {
  MoveTo(from);
  PressMouse(button);
  // Moves while the button is still down, so that the release happens at the second object.
  MoveTo(to);
  ReleaseMouse(button);
}

void UpdateCanvases() { UiFrame::UpdateCanvases(); }

}  // namespace platform
