/*
 * Finds the components that can receive an event, on one object or on the nearest object up the
 * hierarchy. A handler counts only if its object is active in the hierarchy and it is switched on.
 */
#include "platform/ui/execute_events.h"

#include "platform/core/game_object.h"
#include "platform/ui/interface_of.h"

namespace platform {

bool ExecuteEvents::CanHandle(const Ref<Component>& component) {
  return component && component->GetGameObject()->ActiveInHierarchy() && IsOn(*component);
}

std::vector<Ref<Component>> ExecuteEvents::HandlersOn(const Ref<GameObject>& target, const ClassInfo& type) {
  std::vector<Ref<Component>> handlers;
  if (!target) return handlers;
  for (Component* component : target->Components()) {
    if (component->Class().Is(type) && CanHandle(component)) handlers.push_back(component);
  }
  return handlers;
}

Ref<GameObject> ExecuteEvents::FindHandler(const Ref<GameObject>& start, const ClassInfo& type) {
  if (!start) return nullptr;
  // Starts with the object itself; objects whose handlers are all disabled are passed over, and
  // the search goes on above them.
  for (Ref<Transform> place = start->GetTransform(); place; place = place->Parent()) {
    if (!HandlersOn(place->GetGameObject(), type).empty()) return place->GetGameObject();
  }
  return nullptr;
}

}  // namespace platform
