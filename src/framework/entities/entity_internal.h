#pragma once

#include "framework/entity.h"
#include "framework/nodes/entity_node_set.h"
#include "framework/nodes/entity_node_view.h"

namespace game {

/// Hears of the matches of the entities that it is added to.
struct IEntityListener {
  virtual void OnNodeAdded(IEntity& entity, const NodeDescription& description) = 0;    // the node index lists it
  virtual void OnNodeRemoved(IEntity& entity, const NodeDescription& description) = 0;  // the node index still lists it
  virtual void OnEntityDeleted(IEntity& entity) = 0;

 protected:
  ~IEntityListener() = default;
};

/// Hears of the components of every entity of an engine.
struct IComponentListener {
  virtual void OnComponentAdded(IEntity& entity, IComponent& component) = 0;
  virtual void OnComponentRemoving(IEntity& entity, IComponent& component) = 0;  // it is still there
  virtual void OnComponentChanged(IEntity& entity, IComponent& component) = 0;

 protected:
  ~IComponentListener() = default;
};

/// Makes components of classes that it knows; the engine asks its factories in order.
struct IComponentFactory {
  virtual ~IComponentFactory() = default;
  virtual bool CanCreate(const ClassInfo& type, IEntity& entity) = 0;
  virtual std::shared_ptr<IComponent> Create(const ClassInfo& type, IEntity& entity) = 0;
};

/// An entity as the framework and the network see it. Every IEntity is one: see Internal().
class IEntityInternal : public IEntity {
 public:
  virtual NodeDescription::Types ComponentTypes() const = 0;  // in the order of adding
  virtual std::vector<std::shared_ptr<IComponent>> Components() const = 0;
  const std::shared_ptr<EntityConfig>& Config() const { return config; }  // none: neither template nor configuration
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
  Node& GetNode(const NodeClassInfo& info) {  // throws when it does not match
    if (Node* node = TryGetNode(info, *info.Description)) return *node;
    ThrowMismatch(*info.Description);
  }

  virtual void Reset() = 0;                                                      // alive again, without components
  virtual void Delete() = 0;                                                     // see IEngine::DeleteEntity
  virtual void AddComponentInternal(std::shared_ptr<IComponent> component) = 0;  // tells no component listener
  virtual void OnComponentChanged(const ClassInfo& type) = 0;
  virtual void AddListener(IEntityListener& listener) = 0;
  virtual void RemoveListener(IEntityListener& listener) = 0;

  // What the server sent: it must not hear of it again.
  virtual IComponent& AddSharedComponent(
      std::shared_ptr<IComponent> component) = 0;  // a group becomes its shared instance
  virtual std::shared_ptr<IComponent> RemoveSharedComponent(const ClassInfo& type) = 0;

  std::string DetailText() const;  // with the component classes

  // Calls that are prepared for this entity, for the framework.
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
  const bool canMatch;  // other descriptions than that of the plain Node
};

inline IEntityInternal& Internal(IEntity& entity) { return static_cast<IEntityInternal&>(entity); }
inline const IEntityInternal& Internal(const IEntity& entity) { return static_cast<const IEntityInternal&>(entity); }

}  // namespace game
