/*
 * Creates game objects and prefabs, attaches components, and wakes or switches off whole trees.
 * Build functions run inside ObjectAccess::Build, which counts their nesting and delays waking
 * until the outermost one returns. Wake goes over a tree in three passes (activate, awake,
 * enable), while Deactivate first clears the flags of the whole tree and then runs the callbacks.
 * Callbacks may change the very lists being visited, so the loops tolerate changes and test the
 * activity flags again. When waking, the first exception is kept and rethrown after the remaining
 * work.
 */
#include "platform/core/game_object.h"

#include <algorithm>
#include <unordered_map>

#include "platform/core/debug.h"
#include "platform/core/object_access.h"
#include "platform/core/per_run.h"

namespace platform {
namespace {

struct Building {
  int Depth = 0;
  std::vector<Ref<GameObject>> Made;  // trees that wake when the outermost build function returns
};
Building& Builds() {
  static PerRunState<Building> building;
  return *building;
}

std::unordered_map<std::string, Ref<GameObject>>& Prefabs() {
  static PerRunState<std::unordered_map<std::string, Ref<GameObject>>> prefabs;
  return *prefabs;
}

// Looks only one level up, because the parent's flag already stands for its own ancestors. A root
// qualifies unless it is a prefab, which keeps whole prefab trees asleep.
bool CanBeActivated(GameObject& object) {
  GameObject* parent = ObjectAccess::ParentOf(object);
  return !ObjectAccess::IsDying(object) && object.ActiveSelf() &&
         (parent ? ObjectAccess::IsActivated(*parent) : !ObjectAccess::IsPrefab(object));
}

bool CanBeAwake(GameObject& object) {
  GameObject* parent = ObjectAccess::ParentOf(object);
  return !ObjectAccess::IsDying(object) && object.ActiveSelf() &&
         (parent ? ObjectAccess::IsAwake(*parent) : !ObjectAccess::IsPrefab(object));
}

/// Visits every element of a list that callbacks may change. If elements have moved, the loop restarts: a second visit
/// does no harm, a missed one does.
template <class List, class Visit>
void VisitEach(const List& list, const Visit& visit) {
  // `visit` must therefore tolerate repeated calls for the same element.
  for (std::size_t i = 0; i < list.size(); ++i) {
    auto* element = list[i];
    visit(*element);
    // The largest index wraps to 0 with the next ++i. If visiting B in A, B, C removes A, position
    // 1 now holds C, so the loop starts again with B and then reaches C. The old pointer is only
    // compared, since the element may be gone.
    if (i >= list.size() || list[i] != element) i = static_cast<std::size_t>(-1);
  }
}

/// Visits the tree, parents first. Skips the children of an object for which `visit` returns false.
template <class Visit>
void Walk(GameObject& object, const Visit& visit) {
  if (!visit(object)) return;
  VisitEach(ObjectAccess::ChildrenOf(ObjectAccess::TransformOf(object)),
            [&](Transform& child) { Walk(ObjectAccess::Owner(child), visit); });
}

}  // namespace

void ObjectAccess::Build(const std::function<void()>& build) {
  std::exception_ptr first;
  ++Builds().Depth;
  KeepFirst(first, nullptr, build);
  if (--Builds().Depth == 0) {
    // The list is taken out before anything wakes, because callbacks may run build functions that
    // add to it.
    for (auto& made : std::exchange(Builds().Made, {})) {
      // A tree that was destroyed in the meantime makes its Ref false and is skipped.
      if (made) KeepFirst(first, made.Pointer(), [&] { Wake(*made); });
    }
  }
  if (first) std::rethrow_exception(first);
}

// A build function that throws leaves no half-built object behind; the exception still reaches the
// caller.
void ObjectAccess::Fill(GameObject& object, const std::function<void()>& fill) {
  try {
    fill();
  } catch (...) {
    DestroyNow(object);
    throw;
  }
}

void ObjectAccess::WakeWhenBuilt(GameObject& object) {
  if (Builds().Depth > 0) {
    Builds().Made.push_back(object);
  } else {
    Wake(object);
  }
}

GameObject* ObjectAccess::NewObject(std::string name) {
  auto* object = new GameObject(std::move(name));
  EnterScene(*object, ActiveScene());
  return object;
}

GameObject::GameObject(std::string name) {
  SetName(std::move(name));
  transform = new Transform;
  ObjectAccess::Attach(*this, *transform);
}

Ref<GameObject> GameObject::Create(std::string name, const Build& build) {
  Ref<GameObject> object = ObjectAccess::NewObject(std::move(name));
  ObjectAccess::Build([&] {
    // If the build function throws, the line that registers the object for waking is not reached.
    if (build) ObjectAccess::Fill(*object, [&] { build(*object); });
    ObjectAccess::WakeWhenBuilt(*object);
  });
  return object;
}

Ref<GameObject> GameObject::Child(std::string name, const Build& build) {
  Ref<GameObject> object = ObjectAccess::NewObject(std::move(name));
  ObjectAccess::Build([&] {
    // The parent is set before the build function runs, so that function already finds the object
    // in its place in the tree.
    object->transform->SetParent(transform, false);
    if (build) ObjectAccess::Fill(*object, [&] { build(*object); });
  });
  return object;
}

Ref<GameObject> GameObject::Prefab(std::string name, const Build& build) {
  // The first use of a name creates an empty entry. An entry whose prefab was destroyed tests
  // false too, so the prefab is built anew.
  Ref<GameObject>& known = Prefabs()[name];
  if (known) return known;
  Ref<GameObject> object = ObjectAccess::NewObject(name);
  ObjectAccess::Detach(*object);
  ObjectAccess::SceneId(*object) = platform::Scene().Id();
  ObjectAccess::IsPrefab(*object) = true;
  // Entered before the build, so a build function that asks for the same name gets this object
  // instead of recursing without end. If the build fails, Fill destroys the object and the next
  // call starts over.
  known = object;
  ObjectAccess::Build([&] {
    // Restores the previous value and not simply false: when a prefab is made inside another one,
    // the outer one is still being made afterwards.
    const bool isPartOfOther = std::exchange(ObjectAccess::IsMakingPrefab, true);
    ScopeExit made([&] { ObjectAccess::IsMakingPrefab = isPartOfOther; });
    ObjectAccess::Fill(*object, [&] { build(*object); });
  });
  return object;
}

void ObjectAccess::DropPrefabs() {
  // The table is emptied first, so code that runs during the destruction does not find prefabs
  // that are about to go.
  for (auto& [name, prefab] : std::exchange(Prefabs(), {})) Object::DestroyImmediate(prefab);
}

void ObjectAccess::Attach(GameObject& object, Component& component) {
  SetOwner(component, object);
  Components(object).push_back(&component);
}

// Takes ownership of the component at once, so it is deleted if a check throws or the component is
// refused. Returns null for a second component of a class that allows only one.
Component* GameObject::Add(Component* component) {
  std::unique_ptr<Component> mine(component);
  RequireAlive();
  ObjectAccess::RequireOwnGame(*this);
  if (dynamic_cast<Transform*>(component)) {
    ObjectAccess::ReplaceTransform(*this, static_cast<Transform*>(mine.release()));
    // ReplaceTransform may have deleted the argument, so the result has to be the transform now in
    // use.
    return transform;
  }
  if (ObjectAccess::IsSingle(*component)) {
    for (Component* other : components) {
      if (other->Class().Is(component->Class())) {
        Debug::LogError("Object " + Name() + " already has a " + std::string(component->Class().Name), this);
        return nullptr;
      }
    }
  }
  // Runs before the component is attached and woken, so its callbacks already find the transform
  // it needs.
  if (Transform* needed = ObjectAccess::TransformFor(*component)) ObjectAccess::ReplaceTransform(*this, needed);
  ObjectAccess::Attach(*this, *mine.release());
  if (!isAwake) return component;  // the component wakes together with the object
  if (Builds().Depth > 0) {
    // Queues the object although it is awake: Wake visits its components again, and Activate
    // passes over those that are already activated.
    Builds().Made.push_back(*this);
  } else {
    ObjectAccess::WakeComponent(*component);
  }
  return component;
}

Ref<Component> GameObject::AddComponent(const ClassInfo& type) {
  Described* made = type.Create();
  auto* component = dynamic_cast<Component*>(made);
  if (!component) {
    delete made;
    throw ArgumentError(std::string(type.Name) + " is not a component");
  }
  return Add(component);
}

// Takes ownership of the replacement, and deletes it if the current transform already is of its
// class.
void ObjectAccess::ReplaceTransform(GameObject& object, Transform* replacement) {
  Transform& old = TransformOf(object);
  if (old.Class().Is(replacement->Class())) {
    delete replacement;
    return;
  }
  SetOwner(*replacement, object);
  Activated(*replacement) = Activated(old);
  replacement->parent = old.parent;
  replacement->CopyPlaceFrom(old);
  replacement->tellsMoves = old.tellsMoves;
  replacement->children = std::exchange(old.children, {});
  for (Transform* child : replacement->children) child->parent = replacement;
  // Replacing in place, here and in the component list, keeps the order of siblings and
  // components.
  if (old.parent) std::replace(old.parent->children.begin(), old.parent->children.end(), &old, replacement);
  std::replace(object.components.begin(), object.components.end(), static_cast<Component*>(&old),
               static_cast<Component*>(replacement));
  object.transform = replacement;
  // The old transform must not keep a link into the tree that it has left.
  old.parent = nullptr;
  Supersede(old, *replacement);  // references to the old transform now refer to its replacement
  replacement->MarkChanged();
  replacement->ParentChanged();
}

bool GameObject::ActiveInHierarchy() const {
  if (!SlotOf(this)->Alive) return false;
  const GameObject* object = this;
  while (object->isActive) {
    const GameObject* parent = ObjectAccess::ParentOf(*object);
    // The loop gets here only if every object up to the root is active; one inactive ancestor ends
    // it with false.
    if (!parent) return !object->isPrefab;
    object = parent;
  }
  return false;
}

void GameObject::SetActive(bool value) {
  RequireAlive();
  if (isActive == value) return;
  ObjectAccess::RequireOwnGame(*this);
  isActive = value;
  if (value) {
    // Below a sleeping parent only the flag changes; the object then wakes together with its
    // parent.
    if (CanBeAwake(*this)) ObjectAccess::WakeWhenBuilt(*this);
  } else if (ObjectAccess::IsActivated(*this)) {
    ObjectAccess::Deactivate(*this);
  }
}

namespace {

void Activate(Component& component, std::exception_ptr& first) {
  // The flag is set before the callback, so repeated visits and nested calls do not activate a
  // component twice.
  if (std::exchange(ObjectAccess::Activated(component), true)) return;
  ObjectAccess::KeepFirst(first, &component, [&] { ObjectAccess::CallActivated(component); });
}

}  // namespace

void ObjectAccess::WakeComponent(Component& component) {
  std::exception_ptr first;
  Activate(component, first);
  if (Behaviour* behaviour = AsBehaviour(component)) {
    WakeBehaviour(*behaviour, first);
    EnableBehaviour(*behaviour, first);
  }
  if (first) std::rethrow_exception(first);
}

void ObjectAccess::Wake(GameObject& tree) {
  if (!CanBeAwake(tree)) return;
  std::exception_ptr first;
  // The first pass activates the whole tree, so every component has been activated before the
  // first one awakes. Inactive objects are left out with everything below them.
  Walk(tree, [&](GameObject& object) {
    if (!object.ActiveSelf()) return false;
    IsActivated(object) = true;
    VisitEach(object.Components(), [&](Component& component) { Activate(component, first); });
    return true;
  });
  std::vector<GameObject*> woken;  // a list, because callbacks can remove objects from the tree
  Walk(tree, [&](GameObject& object) {
    // Tested again, because callbacks of the first pass may have deactivated or destroyed objects.
    if (!CanBeAwake(object)) return false;
    IsActivated(object) = IsAwake(object) = true;
    woken.push_back(&object);
    VisitEach(object.Components(), [&](Component& component) {
      if (!IsAwake(object)) return;  // the previous component has deactivated the object
      Activate(component, first);    // also wakes components that an Awake has added
      if (Behaviour* behaviour = AsBehaviour(component)) WakeBehaviour(*behaviour, first);
    });
    return true;
  });
  // A separate pass, so behaviours are enabled only after the whole tree has been through its
  // awake step.
  for (GameObject* object : woken) {
    VisitEach(object->Components(), [&](Component& component) {
      if (Behaviour* behaviour = AsBehaviour(component)) EnableBehaviour(*behaviour, first);
    });
  }
  if (first) std::rethrow_exception(first);
}

// Compares the flags with what the tree now demands and does nothing if they agree. An activated
// object that now has an inactive parent is switched off; a sleeping one below an awake parent
// wakes, or is queued during a build.
void ObjectAccess::ActivityChanged(GameObject& object) {
  if (IsActivated(object) && !CanBeActivated(object)) {
    Deactivate(object);
  } else if (!IsAwake(object) && CanBeAwake(object)) {
    WakeWhenBuilt(object);
  }
}

void ObjectAccess::Deactivate(GameObject& root) {
  // All flags are cleared before the first callback runs, so callbacks see the whole tree as
  // inactive. The list also keeps the walk independent of what they change.
  std::vector<GameObject*> sleeping;
  Walk(root, [&](GameObject& object) {
    if (!IsActivated(object)) return false;
    IsActivated(object) = IsAwake(object) = false;
    sleeping.push_back(&object);
    return true;
  });
  for (GameObject* object : sleeping) SwitchOff(*object);
}

void ObjectAccess::SwitchOff(GameObject& object) {
  VisitEach(object.Components(), [&](Component& component) {
    if (IsActivated(object)) return;  // a callback has activated the object again
    if (Behaviour* behaviour = AsBehaviour(component)) {
      DisableBehaviour(*behaviour);
      StopRoutines(*behaviour);
    }
    // Tested again because the two calls above can run code that reactivates the object. The
    // exchange makes sure that a component is told only if it was activated before.
    if (!IsActivated(object) && std::exchange(Activated(component), false)) {
      Guarded(&component, [&] { CallDeactivated(component); });
    }
  });
}

std::vector<GameObject*> ObjectAccess::Tree(GameObject& root) {
  std::vector<GameObject*> all;
  // The comma expression returns true for every object, so inactive ones and their children are
  // included, parents first.
  Walk(root, [&](GameObject& object) { return all.push_back(&object), true; });
  return all;
}

namespace {

template <class Test>
std::vector<Ref<GameObject>> ActiveObjects(const Test& test, bool first) {
  std::vector<Ref<GameObject>> found;
  for (GameObject* root : ObjectAccess::AllRoots()) {
    Walk(*root, [&](GameObject& object) {
      // Once the first match is found, every further object is refused at once, which ends the
      // search without visiting more children.
      if (!object.ActiveSelf() || (first && !found.empty())) return false;
      if (test(object)) found.push_back(object);
      return true;
    });
  }
  return found;
}

}  // namespace

Ref<GameObject> GameObject::Find(std::string_view name) {
  auto found = ActiveObjects([&](GameObject& object) { return object.Name() == name; }, true);
  return found.empty() ? nullptr : found.front();
}

Ref<GameObject> GameObject::FindWithTag(std::string_view tag) {
  auto found = ActiveObjects([&](GameObject& object) { return object.Tag == tag; }, true);
  return found.empty() ? nullptr : found.front();
}

std::vector<Ref<GameObject>> GameObject::FindGameObjectsWithTag(std::string_view tag) {
  return ActiveObjects([&](GameObject& object) { return object.Tag == tag; }, false);
}

Ref<Transform> GameObject::GetTransform() const {
  RequireAlive();
  return transform;
}

GameObject& GameObject::SearchStart() const {
  RequireAlive();
  return const_cast<GameObject&>(*this);
}

bool GameObject::IsPrefab() const {
  const GameObject* object = this;
  while (const GameObject* parent = ObjectAccess::ParentOf(*object)) object = parent;
  // Only the flag of the root counts, so an object inside a prefab is recognised as part of it.
  return object->isPrefab;
}

platform::Scene GameObject::Scene() const {
  const GameObject* object = this;
  while (const GameObject* parent = ObjectAccess::ParentOf(*object)) object = parent;
  // The root answers for its whole tree; the sceneId of a child is not consulted.
  return platform::Scene(object->sceneId);
}

}  // namespace platform
