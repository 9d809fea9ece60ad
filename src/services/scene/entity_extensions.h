#pragma once

#include "framework/entity.h"

namespace game {

/// Puts an entity on a list that a screen shows.
struct ListedEntryMarker : PlainComponent {
  int Markers = 0;  // number of list markers; at 0, this component is removed
};

struct EntityExtensions {
  using Group = std::vector<const ClassInfo*>;  // component classes that exclude each other

  // Remove all components of the group except the chosen class. If the entity already has the chosen class, its
  // component stays unchanged.
  static void RemoveMatchingComponents(IEntity& entity, const ClassInfo& keep, const Group& group);
  static void SwitchComponent(IEntity& entity, std::shared_ptr<IComponent> component, const Group& group);
  static void SwitchComponentType(IEntity& entity, const ClassInfo& type, const Group& group);
  template <class T>
  static void AddComponentOfType(IEntity& entity, const Group& group) {
    RemoveMatchingComponents(entity, ClassOf<T>(), group);
    entity.AddComponentIfAbsent<T>();
  }

  template <class... T>
  static void RemoveComponents(IEntity& entity) {  // missing components are ignored
    (entity.RemoveComponentIfPresent<T>(), ...);
  }

  template <class T>
  static T& AddComponentOfType(IEntity& entity) {
    return entity.AddComponentOf<T>();
  }
  template <class T>
  static T& AddTo(std::shared_ptr<T> component, IEntity& entity) {
    T& added = *component;
    entity.AddComponent(std::move(component));
    return added;
  }
  template <class T>
  static const Ref<T>& AddTo(const Ref<T>& behaviour, IEntity& entity) {
    return entity.AddComponent(behaviour), behaviour;
  }
  static void RemoveFrom(IComponent& component, IEntity& entity) { entity.RemoveComponent(ClassOf(component)); }

  // Add or remove a marker that puts the entity on a list. Unknown ids are ignored.
  template <class M>
  static void AddMarker(IEntity& entity) {
    if (entity.HasComponentOf<M>() && entity.HasComponentOf<ListedEntryMarker>()) return;
    entity.AddComponentIfAbsent<M>();
    entity.AddComponentIfAbsent<ListedEntryMarker>();
    ++entity.GetComponentOf<ListedEntryMarker>().Markers;
  }
  template <class M>
  static void AddMarkerById(EntityId id) {
    if (IEntity* entity = Find(id)) AddMarker<M>(*entity);
  }
  template <class M>
  static void RemoveMarkerById(EntityId id) {
    if (IEntity* entity = Find(id)) RemoveMarker(*entity, ClassOf<M>());
  }

 private:
  static IEntity* Find(EntityId id);
  static void RemoveMarker(IEntity& entity, const ClassInfo& marker);
};

}  // namespace game
