#pragma once

#include "framework/entities/entity_internal.h"

namespace game {

/// The entity. It belongs to one engine and keeps that engine's indexes current.
class Entity : public IEntityInternal {
 public:
  Entity(Engine& engine, EntityId id, std::string name, std::shared_ptr<EntityConfig> config = nullptr);
  ~Entity() override;

  NodeDescription::Types ComponentTypes() const override;
  std::vector<std::shared_ptr<IComponent>> Components() const override;

  std::shared_ptr<IComponent> CreateNewComponent(const ClassInfo& type, MakeComponent make = nullptr) override;
  void AddComponent(std::shared_ptr<IComponent> component) override;
  void AddComponentInternal(std::shared_ptr<IComponent> component) override;
  void AddComponentAs(const ClassInfo& type, std::shared_ptr<IComponent> component);  // under a base class of its own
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

  /// Tests the entity against descriptions that became known after its components were added.
  void RefreshNodes(const std::vector<const NodeDescription*>& descriptions);

 private:
  struct Slot {
    const ClassInfo* Type;
    std::shared_ptr<IComponent> Component;
  };
  const Slot* FindSlot(const ClassInfo& type) const;
  void AddCore(const ClassInfo& type, std::shared_ptr<IComponent> component, bool notify);
  std::shared_ptr<IComponent> RemoveCore(const ClassInfo& type);
  void TouchGroupHandlers(const ClassInfo& type);
  void UpdateNodes(const std::vector<const NodeDescription*>& descriptions);
  void AddNode(const NodeDescription& description);
  void RemoveNode(const NodeDescription& description);

  Engine& engine;
  std::vector<Slot> store;                  // in the order of adding
  std::vector<IEntityListener*> listeners;  // beside the engine's own, which hear of every entity
  bool heard = true;                        // the engine's own listeners hear of it
};

}  // namespace game
