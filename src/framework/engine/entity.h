#pragma once

#include "framework/engine/engine.h"
#include "framework/entities/entity_internal.h"

namespace game {

/// Implements entities. An entity belongs to one engine and updates the engine's indexes.
class Entity : public IEntityInternal {
 public:
  Entity(Engine& engine, EntityId id, std::string name, std::shared_ptr<EntityConfig> config = nullptr);
  ~Entity() override;

  NodeDescription::Types ComponentTypes() const override;
  std::vector<std::shared_ptr<IComponent>> Components() const override;

  std::shared_ptr<IComponent> CreateNewComponent(const ClassInfo& type, MakeComponent make = nullptr) override;
  void AddComponent(std::shared_ptr<IComponent> component) override;
  void AddComponentInternal(std::shared_ptr<IComponent> component) override;
  // Stores the component under one of its base classes.
  void AddComponentAs(const ClassInfo& type, std::shared_ptr<IComponent> component);
  void ReplaceComponent(std::shared_ptr<IComponent> component) override;
  IComponent* TryGetComponent(const ClassInfo& type) const override;
  std::shared_ptr<IComponent> ShareComponent(const ClassInfo& type) const override;
  bool HasComponent(const ClassInfo& type) const override;
  void RemoveComponent(const ClassInfo& type) override;
  void OnComponentChanged(const ClassInfo& type) override;
  IComponent& AddSharedComponent(std::shared_ptr<IComponent> component) override;
  std::shared_ptr<IComponent> RemoveSharedComponent(const ClassInfo& type) override;

  void Reset() override;
  void Delete() override;
  void AddListener(IEntityListener& listener) override;
  void RemoveListener(IEntityListener& listener) override;

  /// Checks a node description that was registered after the entity got its components. Only for the framework.
  void RefreshNode(const NodeDescription& description);
  void ForgetComponent(const ClassInfo& type, IComponent& component) { nodeView.OnComponentFreed(type, component); }
  void LoseEngine();
  Engine::Parts& GetParts() const;  // throws EngineNotRunningException if the engine was destroyed

 private:
  struct Slot {
    const ClassInfo* Type;
    std::shared_ptr<IComponent> Component;
    bool IsLeaving = false;  // the removal handlers of the component are running
  };
  Slot* FindSlot(const ClassInfo& type);
  const Slot* FindSlot(const ClassInfo& type) const { return const_cast<Entity*>(this)->FindSlot(type); }
  Slot& GetSlot(const ClassInfo& type);  // throws ComponentNotFoundException
  std::shared_ptr<IComponent> Canonical(std::shared_ptr<IComponent> component) const;
  void AddCore(const ClassInfo& type, std::shared_ptr<IComponent> component, bool notify);
  std::shared_ptr<IComponent> RemoveCore(const ClassInfo& type);
  void TouchGroupHandlers(const ClassInfo& type);
  void AddNode(const NodeDescription& description);
  void RemoveNode(const NodeDescription& description);

  Engine::Parts* parts;
  unsigned place;           // index in the engine's list of all entities
  bool isHeard = true;      // whether the entity's nodes get frame events
  std::vector<Slot> store;  // in the order of adding
  std::vector<IEntityListener*> listeners;
};

}  // namespace game
