/*
 * Connects pointer input to entities and objects: it forwards UI events to the bound entity,
 * tracks hovering over a collider by a ray in each frame, and moves dragged objects.
 */
#include "ui/input/event_forwarder.h"

#include <algorithm>

#include "framework/scene/entity_behaviour.h"
#include "platform/graphics/camera.h"
#include "platform/machine/input.h"
#include "platform/physics/collider.h"
#include "platform/physics/physics.h"
#include "platform/ui/canvas.h"
#include "services/boot/engine_access.h"

namespace game {

void UiEventForwarder::Awake() { entityBehaviour = GetComponent<EntityBehaviour>(); }

void UiEventForwarder::Forward(PointerDataEvent&& event, PointerEventData* data) {
  event.Data = data;
  // The entity is read anew for each event; while there is none, events are dropped.
  if (auto entity = entityBehaviour->Entity) EngineAccess::SendEvent(event, *entity);
}

void WorldHoverDetector::Awake() { worldCamera = GetComponentInParent<Canvas>()->WorldCamera; }

void WorldHoverDetector::Update() {
  // All hits are examined, so a collider in front does not prevent hovering.
  auto hits = Physics::RaycastAll(worldCamera->ScreenPointToRay(Input::MousePosition()), Reach);
  bool isOver = std::ranges::any_of(hits, [&](auto& hit) { return hit.Collider->GetGameObject() == GetGameObject(); });
  // SetHovered is virtual and runs only on a change, so overrides can react to entering and
  // leaving.
  if (isOver != isHovered) SetHovered(isOver);
}

void DragMover::OnDrag(PointerEventData* data) {
  GetTransform()->Translate({data->Delta.X, data->Delta.Y, 0}, Space::World);
}

}  // namespace game
