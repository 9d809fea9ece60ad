/*
 * Implements the parts of an entity that need no knowledge of its storage. They build on the
 * virtual functions for finding, creating and adding components, so they behave as the derived
 * class decides.
 */
#include "framework/entities/entity_internal.h"

#include "framework/engine/engine_parts.h"
#include "framework/entities/debug_text.h"
#include "framework/exceptions.h"
#include "framework/group.h"

namespace game {
namespace {

/// Releases the memory of a behaviour when a shared pointer is destroyed.
struct DropHold {
  Hold<Object> Held;
  // Clearing the hold here matters when weak pointers remain: they keep this deleter in memory,
  // but no longer the behaviour.
  void operator()(IComponent*) { Held = {}; }
};

}  // namespace

// The shared pointer never deletes the component; it only keeps a hold on the object until the
// last owner is gone.
std::shared_ptr<IComponent> KeepBehaviour(const Ref<Object>& object, IComponent* component) {
  return {component, DropHold{Hold<Object>(object)}};
}

IEntity::~IEntity() = default;

IComponent& IEntity::GetComponent(const ClassInfo& type) const {
  if (IComponent* component = TryGetComponent(type)) return *component;
  throw ComponentNotFoundException(*this, type);
}

IComponent& IEntity::AddNew(const ClassInfo& type, MakeComponent make) {
  std::shared_ptr<IComponent> made = CreateNewComponent(type, make);
  AddComponent(made);
  return *made;
}

GroupComponent& IEntity::AddGroup(const ClassInfo& type, EntityId key, GroupComponent* (*make)(EntityId)) {
  // Entities that ask for the same class and key share one group object. It comes from the current
  // engine, so that must be the entity's engine.
  auto group = EntityRoot::Current().GetEngine().GetParts().Groups->GetOrCreate(type, key, make);
  AddComponent(group);
  return *group;
}

bool IEntity::IsInSameGroup(const ClassInfo& group, const IEntity& other) const {
  if (!HasComponent(group) || !other.HasComponent(group)) return false;
  // Compares keys, not objects. The casts require `group` to be a GroupComponent class.
  return static_cast<GroupComponent&>(GetComponent(group)).Key ==
         static_cast<GroupComponent&>(other.GetComponent(group)).Key;
}

void IEntity::ScheduleEvent(EcsEvent& event) { EventBuilder(event).Attach(*this).Schedule(); }

std::string IEntity::ToText() const { return name + " (" + std::to_string(id) + ")"; }

std::string IEntityInternal::DetailText() const {
  NodeDescription::Types types = ComponentTypes();
  // Sorts by name so that the text does not depend on the order of adding.
  std::stable_sort(types.begin(), types.end(),
                   [](const ClassInfo* a, const ClassInfo* b) { return a->Name < b->Name; });
  return ToText() + " " + DebugText::FormatList(types);
}

void IEntityInternal::ThrowMismatch(const NodeDescription& description) const {
  // An entity with matching turned off gets its own error, since no component could make it match.
  if (!canMatch) throw NotSupportedError(ToText() + " has no nodes with components");
  throw EntityNodeMismatchException(description, *this);
}

}  // namespace game
