/*
 * Implements the searches behind component look-up and message sending, and a component's access
 * to its game object. A search begins at SearchStart, walks up or down the hierarchy and passes
 * the objects it reaches to a visitor, whose result decides whether it goes on. FindFirst stops at
 * the first match, while FindAll visits everything in range.
 */
#include "platform/core/component.h"

#include "platform/core/debug.h"
#include "platform/core/object_access.h"

namespace platform {

Ref<GameObject> Component::GetGameObject() const {
  RequireAlive();
  return gameObject;
}

Ref<Transform> Component::GetTransform() const {
  RequireAlive();
  return ObjectAccess::TransformOf(*gameObject);
}

std::string Component::Name() const {
  RequireAlive();
  return gameObject ? gameObject->Name() : std::string();
}

void Component::Rename(std::string value) {
  RequireAlive();
  gameObject->SetName(std::move(value));
}

// The flag belongs to the transform, not to this component, so the object must already have its
// transform.
void Component::FollowMoves() { ObjectAccess::TellsMoves(ObjectAccess::TransformOf(*gameObject)) = true; }

GameObject& Component::SearchStart() const {
  RequireAlive();
  return *gameObject;
}

namespace {

// Goes by the order of the object's components. `Is` also accepts derived classes and interfaces,
// so asking for a base class can return a derived component.
Component* FirstOn(const GameObject& object, const ClassInfo& type) {
  for (Component* component : object.Components()) {
    if (component->Class().Is(type)) return component;
  }
  return nullptr;
}

/// Calls `visit` with each object of the search until it returns true.
template <class Visit>
bool SearchDown(GameObject& object, bool inactive, const Visit& visit) {
  if (visit(object)) return true;
  for (Transform* child : ObjectAccess::ChildrenOf(ObjectAccess::TransformOf(object))) {
    GameObject& below = ObjectAccess::Owner(*child);
    // ActiveSelf is enough here, because the callers checked that the start is active in the
    // hierarchy and each level below adds its own check. An inactive child hides its whole
    // subtree.
    if ((inactive || below.ActiveSelf()) && SearchDown(below, inactive, visit)) return true;
  }
  return false;
}

template <class Visit>
void SearchUp(GameObject* object, const Visit& visit) {
  for (; object; object = ObjectAccess::ParentOf(*object)) {
    // An inactive object is skipped without ending the walk, since its parents can still be
    // active.
    if (object->ActiveInHierarchy() && visit(*object)) return;
  }
}

}  // namespace

Component* ComponentSearch::FindFirst(const ClassInfo& type, Where where, bool inactive) const {
  GameObject& start = SearchStart();
  if (where == Where::Here) return inactive || start.ActiveInHierarchy() ? FirstOn(start, type) : nullptr;
  Component* found = nullptr;
  // Stores the result as a side effect, so `found` is null again after each object without a match
  // and holds the component when the walk stops.
  auto visit = [&](GameObject& object) { return (found = FirstOn(object, type)) != nullptr; };
  if (where == Where::Up) {
    SearchUp(&start, visit);
  } else if (inactive || start.ActiveInHierarchy()) {
    SearchDown(start, inactive, visit);
  }
  return found;
}

std::vector<Component*> ComponentSearch::FindAll(const ClassInfo& type, Where where, bool inactive) const {
  GameObject& start = SearchStart();
  std::vector<Component*> found;
  auto visit = [&](GameObject& object) {
    for (Component* component : object.Components()) {
      if (component->Class().Is(type)) found.push_back(component);
    }
    // Never asks to stop, so that the walk collects matches from all objects in range.
    return false;
  };
  if (where == Where::Up) {
    SearchUp(&start, visit);
  } else if (inactive || start.ActiveInHierarchy()) {
    where == Where::Here ? static_cast<void>(visit(start)) : static_cast<void>(SearchDown(start, inactive, visit));
  }
  return found;
}

Ref<Component> ComponentSearch::GetComponent(const ClassInfo& type) const { return FindFirst(type, Where::Here, true); }

bool ComponentSearch::IsActive(const ObjectSlot* component) {
  // Deliver gathers its receivers before calling the first, and a handler may destroy or
  // deactivate a later one. This check therefore runs before each call, and tests Alive before it
  // touches the memory of the component.
  return component->Alive && ObjectAccess::Owner(static_cast<const Component&>(*component->Memory)).ActiveInHierarchy();
}

void ComponentSearch::ReportUnreceived(const ClassInfo& message) const {
  GameObject& object = SearchStart();
  // Passes the object along with the text, so that the log entry refers to the place where the
  // search began.
  Debug::LogError("No component of " + object.Name() + " handles the message " + std::string(message.Name), &object);
}

}  // namespace platform
