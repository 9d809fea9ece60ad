/*
 * Keeps at most one component of a group on an entity, and counts the markers that hold an entity
 * on a list. Switching removes the other classes of the group first and then adds the chosen one
 * if it is absent.
 */
#include "services/scene/entity_extensions.h"

#include "framework/system.h"

namespace game {

void EntityExtensions::RemoveMatchingComponents(IEntity& entity, const ClassInfo& keep, const Group& group) {
  for (const ClassInfo* type : group) {
    // Classes are told apart by the address of their ClassInfo.
    if (type != &keep && entity.HasComponent(*type)) entity.RemoveComponent(*type);
  }
}

void EntityExtensions::SwitchComponent(IEntity& entity, std::shared_ptr<IComponent> component, const Group& group) {
  if (!component) ThrowNullReference("component");
  // The class is read from the component before the pointer is moved away below.
  const ClassInfo& type = ClassOf(*component);
  RemoveMatchingComponents(entity, type, group);
  if (!entity.HasComponent(type)) entity.AddComponent(std::move(component));
}

void EntityExtensions::SwitchComponentType(IEntity& entity, const ClassInfo& type, const Group& group) {
  RemoveMatchingComponents(entity, type, group);
  if (!entity.HasComponent(type)) entity.AddComponentOfType(type);
}

IEntity* EntityExtensions::Find(EntityId id) {
  return EntityLookup::HasEntity(id) ? &EntityLookup::GetEntityById(id) : nullptr;
}

void EntityExtensions::RemoveMarker(IEntity& entity, const ClassInfo& marker) {
  // Without this test, removing the same marker twice would lower the count twice. With two
  // markers, the first removal leaves 1 and the second reaches 0, which takes the entity off the
  // list.
  if (!entity.HasComponent(marker) || !entity.HasComponentOf<ListedEntryMarker>()) return;
  entity.RemoveComponent(marker);
  if (--entity.GetComponentOf<ListedEntryMarker>().Markers <= 0) entity.RemoveComponentOf<ListedEntryMarker>();
}

}  // namespace game
