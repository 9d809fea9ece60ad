#pragma once

#include "framework/engine/engine.h"

namespace game {

/// Sent to every entity once it is registered and has the components of its template.
struct EntityReadyEvent : EcsEvent {};

/// Asks for the components whose removal somebody waits for to come off, before the entity is deleted.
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

/// Learns which components removal handlers wait for: one for each node that they take from the changed entity.
class RemovalTriggerTypes : public IHandlerProcessor {
 public:
  void Process(Handler& handler) override;
  bool Contains(const ClassInfo& type) const { return types.count(&type) != 0; }

 private:
  std::set<const ClassInfo*> types;
};

/// Takes those components off an entity that is about to be deleted, one by one and in the order of their names, so
/// that the handlers still find everything else.
class ComponentCleanupSystem : public EntityLookup {
 public:
  explicit ComponentCleanupSystem(Engine& engine);
  void Collect(EntityDeletingEvent& event, Node& entity);
  void Remove(RemoveComponentsEvent& event, Node& entity);

 private:
  RemovalTriggerTypes triggers;
};

}  // namespace game
