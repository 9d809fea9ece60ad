#pragma once

#include "framework/engine/engine.h"

namespace game {

/// Sent to every entity once it is registered and has the components of its template.
struct EntityReadyEvent : EcsEvent {};

/// Sent before an entity is deleted, to remove the components that removal handlers wait for.
struct EntityDeletingEvent : EcsEvent {};

struct RemoveComponentsEvent : EcsEvent {
  std::vector<const ClassInfo*> Types;
};

/// Gives new entities the components that their template lists.
class TemplateComponentsSystem : public EntityLookup {
 public:
  struct RegisteredNode : Node {
    Has<EntityRegisteredComponent> Registered;
  };

  TemplateComponentsSystem();
  void AddTemplateComponents(ComponentAddedEvent& event, RegisteredNode& entity);
};

/// Collects the component classes whose removal triggers the removal handlers: one class for each node.
class RemovalTriggerTypes : public IHandlerProcessor {
 public:
  void Process(Handler& handler) override;
  bool Contains(const ClassInfo& type) const { return types.count(&type) != 0; }

 private:
  std::set<const ClassInfo*> types;
};

/// Removes the components that trigger removal handlers, before an entity is deleted. They are removed one by one, by
/// name, so that handlers still find all other components.
class ComponentCleanupSystem : public EntityLookup {
 public:
  explicit ComponentCleanupSystem(Engine& engine);
  void Collect(EntityDeletingEvent& event, Node& entity);
  void Remove(RemoveComponentsEvent& event, Node& entity);

 private:
  RemovalTriggerTypes triggers;
};

}  // namespace game
