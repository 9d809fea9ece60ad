#pragma once

#include "framework/entity.h"
#include "framework/nodes/entity_node_set.h"
#include "framework/nodes/entity_node_view.h"

namespace game {

/// Is notified when an entity starts or stops to match a node description.
struct IEntityListener {
  // The node index already has the entity.
  virtual void OnNodeAdded(IEntity& entity, const NodeDescription& description) = 0;
  // The node index still has the entity.
  virtual void OnNodeRemoved(IEntity& entity, const NodeDescription& description) = 0;
  virtual void OnEntityDeleted(IEntity& entity) = 0;

 protected:
  ~IEntityListener() = default;
};

/// Is notified of the components of all entities of an engine.
struct IComponentListener {
  virtual void OnComponentAdded(IEntity& entity, IComponent& component) = 0;
  virtual void OnComponentRemoving(IEntity& entity, IComponent& component) = 0;  // the entity still has the component
  virtual void OnComponentChanged(IEntity& entity, IComponent& component) = 0;

 protected:
  ~IComponentListener() = default;
};

/// Creates components of certain classes. The engine asks its factories in order.
struct IComponentFactory {
  virtual ~IComponentFactory() = default;
  virtual bool CanCreate(const ClassInfo& type, IEntity& entity) = 0;
  virtual std::shared_ptr<IComponent> Create(const ClassInfo& type, IEntity& entity) = 0;
};

/// Adds the functions that only the framework and the network use. `Internal()` converts an IEntity.
class IEntityInternal : public IEntity {
 public:
  virtual NodeDescription::Types ComponentTypes() const = 0;  // in the order of adding
  virtual std::vector<std::shared_ptr<IComponent>> Components() const = 0;
  const std::shared_ptr<EntityConfig>& Config() const { return config; }  // null without template and configuration
  void SetTemplate(std::shared_ptr<EntityConfig> value) { config = std::move(value); }
  const BitSet& ComponentMask() const { return mask; }
  const EntityNodeSet& NodeSet() const { return nodeSet; }

  bool MatchesDescription(const NodeDescription& description) const {
    return description.IsEmpty || (canMatch && description.Matches(mask));
  }
  bool CanProvideNode(const NodeDescription& description) const { return MatchesDescription(description); }
  Node* TryGetNode(const NodeClassInfo& info, const NodeDescription& description) {
    return MatchesDescription(description) ? &nodeView.GetNode(info) : nullptr;
  }
  Node& GetNode(const NodeClassInfo& info) {  // throws if the entity does not match
    if (Node* node = TryGetNode(info, *info.Description)) return *node;
    ThrowMismatch(*info.Description);
  }

  virtual void Reset() = 0;   // makes a deleted entity live again
  virtual void Delete() = 0;  // see IEngine::DeleteEntity
  // Without notifying component listeners.
  virtual void AddComponentInternal(std::shared_ptr<IComponent> component) = 0;
  virtual void OnComponentChanged(const ClassInfo& type) = 0;
  virtual void AddListener(IEntityListener& listener) = 0;
  virtual void RemoveListener(IEntityListener& listener) = 0;

  // Apply changes from the server, without notifying the server.
  virtual IComponent& AddSharedComponent(
      std::shared_ptr<IComponent> component) = 0;  // a group is replaced by its shared object
  virtual std::shared_ptr<IComponent> RemoveSharedComponent(const ClassInfo& type) = 0;

  std::string DetailText() const;  // with the component classes

  // Prepared calls for this entity. Only for the framework.
  std::vector<class Invocation*> CachedInvocations, FrameInvocations;

 protected:
  IEntityInternal(EntityId id, std::string name, bool canMatch)
      : IEntity(id, std::move(name)), nodeView(*this), canMatch(canMatch) {}
  void SetAlive(bool value) { alive = value; }

  BitSet mask;
  EntityNodeSet nodeSet;
  EntityNodeView nodeView;
  std::shared_ptr<EntityConfig> config;

 private:
  [[noreturn]] void ThrowMismatch(const NodeDescription& description) const;
  const bool canMatch;  // false if the entity matches only the plain Node
};

inline IEntityInternal& Internal(IEntity& entity) { return static_cast<IEntityInternal&>(entity); }
inline const IEntityInternal& Internal(const IEntity& entity) { return static_cast<const IEntityInternal&>(entity); }

}  // namespace game
