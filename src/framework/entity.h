#pragma once

#include "framework/collections/entity_set.h"
#include "framework/component.h"

namespace game {

class GroupComponent;
class EntityConfig;
class NodeDescription;
class Engine;
struct EcsEvent;

/// Holds a behaviour for an entity. The behaviour's memory stays valid as long as the entity needs it, even after the
/// object was destroyed.
std::shared_ptr<IComponent> KeepBehaviour(const Ref<Object>& object, IComponent* component);

using EntityId = std::int64_t;

/// A unit of game state: an id with at most one component of each class. An `IEntity&` is valid during a call; to keep
/// the entity longer, hold `Share()`.
class IEntity : public std::enable_shared_from_this<IEntity> {
 public:
  using MakeComponent = IComponent* (*)();

  virtual ~IEntity();
  IEntity(const IEntity&) = delete;
  IEntity& operator=(const IEntity&) = delete;

  EntityId Id() const { return id; }
  const std::string& Name() const { return name; }
  void SetName(std::string text) { name = std::move(text); }
  bool IsAlive() const { return alive; }
  std::shared_ptr<IEntity> Share() { return shared_from_this(); }

  // These functions throw if the component is missing or already present, unless their names contain `Try` or `If`.
  template <class T>
  T& AddComponentOf() {
    return static_cast<T&>(AddNew(ClassOf<T>(), &Make<T>));
  }
  template <class T, class Fill>
  T& AddComponentOf(Fill&& fill) {  // fill(T&) runs before any handler sees the component
    std::shared_ptr<IComponent> made = CreateNewComponent(ClassOf<T>(), &Make<T>);
    T& component = static_cast<T&>(*made);
    fill(component);
    AddComponent(std::move(made));
    return component;
  }
  template <class T>
  void AddComponentIfAbsent() {
    if (!HasComponentOf<T>()) AddNew(ClassOf<T>(), &Make<T>);
  }
  template <class T>
  T& GetComponentOf() const {
    return static_cast<T&>(GetComponent(ClassOf<T>()));
  }
  template <class T>
  T* TryGetComponentOf() const {
    return static_cast<T*>(TryGetComponent(ClassOf<T>()));
  }
  template <class T>
  bool HasComponentOf() const {
    return HasComponent(ClassOf<T>());
  }
  template <class T>
  void RemoveComponentOf() {
    RemoveComponent(ClassOf<T>());
  }
  template <class T>
  void RemoveComponentIfPresent() {
    if (HasComponentOf<T>()) RemoveComponent(ClassOf<T>());
  }

  // Groups. An entity creates a group with its own id as the key. Other entities join with
  // `entity.JoinGroup<G>(owner)`.
  template <class G>
  G& AddOwnGroup() {
    return JoinGroup<G>(Id());
  }
  template <class G>
  G& JoinGroup(EntityId key) {
    return static_cast<G&>(AddGroup(ClassOf<G>(), key, &MakeGroup<G>));
  }
  template <class G>
  G& JoinGroup(const IEntity& key) {
    return JoinGroup<G>(key.Id());
  }
  template <class G>
  bool IsInSameGroup(const IEntity& other) const {
    return IsInSameGroup(ClassOf<G>(), other);
  }
  bool IsInSameGroup(const ClassInfo& group, const IEntity& other) const;

  void ScheduleEvent(EcsEvent& event);  // returns after all handlers have run

  // Functions that take the component's class as a value. Components are stored under their exact class.
  virtual std::shared_ptr<IComponent> CreateNewComponent(const ClassInfo& type, MakeComponent make = nullptr) = 0;
  virtual void AddComponent(std::shared_ptr<IComponent> component) = 0;
  template <class T>
  void AddComponent(const Ref<T>& behaviour) {
    AddComponent(KeepBehaviour(behaviour, &*behaviour));
  }
  void AddComponentOfType(const ClassInfo& type) { AddNew(type, nullptr); }
  virtual void ReplaceComponent(std::shared_ptr<IComponent> component) = 0;
  IComponent& GetComponent(const ClassInfo& type) const;
  virtual IComponent* TryGetComponent(const ClassInfo& type) const = 0;
  virtual std::shared_ptr<IComponent> ShareComponent(const ClassInfo& type) const = 0;  // keeps the component alive
  virtual bool HasComponent(const ClassInfo& type) const = 0;
  virtual void RemoveComponent(const ClassInfo& type) = 0;
  template <class T>
  std::shared_ptr<T> ShareComponentOf() const {
    return std::static_pointer_cast<T>(ShareComponent(ClassOf<T>()));
  }

  std::string ToText() const;  // name and id
  friend auto operator<=>(const IEntity& a, const IEntity& b) { return a.id <=> b.id; }
  friend bool operator==(const IEntity& a, const IEntity& b) { return a.id == b.id; }

 private:
  friend class IEntityInternal;
  IEntity(EntityId id, std::string name) : id(id), name(std::move(name)) {}

  template <class T>
  static IComponent* Make() {
    return new T;
  }
  template <class G>
  static GroupComponent* MakeGroup(EntityId key) {
    return new G(key);
  }
  IComponent& AddNew(const ClassInfo& type, MakeComponent make);
  GroupComponent& AddGroup(const ClassInfo& type, EntityId key, GroupComponent* (*make)(EntityId));

  const EntityId id;
  std::string name;
  bool alive = true;
};

}  // namespace game
