/*
 * Casts a ray from the mouse through the canvas camera in each update, and calls `SetHovered` only
 * when the result changes.
 */
#include "extras/ui/input/world_hover_detector.h"

#include <algorithm>

#include "platform/graphics/camera.h"
#include "platform/machine/input.h"
#include "platform/physics/physics.h"
#include "platform/ui/canvas.h"

namespace game {

void WorldHoverDetector::Awake() { worldCamera = GetComponentInParent<Canvas>()->WorldCamera; }

void WorldHoverDetector::Update() {
  auto hits = Physics::RaycastAll(worldCamera->ScreenPointToRay(Input::MousePosition()), Reach);
  // Looks at all hits, not just the nearest, so a collider in front does not hide this one.
  bool isOver = std::ranges::any_of(hits, [&](auto& hit) { return hit.Collider->GetGameObject() == GetGameObject(); });
  if (isOver != isHovered) SetHovered(isOver);
}

}  // namespace game
