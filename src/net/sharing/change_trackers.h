#pragma once

#include "framework/engine/entity_root.h"
#include "framework/entities/entity_internal.h"
#include "framework/injected.h"
#include "net/sharing/commands.h"

namespace game {

class EntityPool;

/// Turns what the game does to shared entities into commands for the server.
class CommandSource {
 public:
  CommandSource(CommandBatch& queue, EntityPool& entities) : queue(queue), entities(entities) {}

 protected:
  void Enqueue(std::shared_ptr<INetCommand> command);
  bool IsShared(const IEntity& entity) const;

 private:
  CommandBatch& queue;
  EntityPool& entities;
};

/// The values of components are read when the batch is written: the last ones travel.
class ComponentChangeTracker : public CommandSource, public IComponentListener {
 public:
  using CommandSource::CommandSource;
  void OnComponentAdded(IEntity& entity, IComponent& component) override;
  void OnComponentRemoving(IEntity& entity, IComponent& component) override;
  void OnComponentChanged(IEntity& entity, IComponent& component) override;

  static inline Injected<INetClient> NetClient;

 private:
  bool ShouldSend(const IEntity& entity, const ClassInfo& type) const;
};

/// Events go as they were sent, before any handler wrote into them.
class EventTracker : public CommandSource, public IEventListener {
 public:
  using CommandSource::CommandSource;
  void OnEvent(EcsEvent& event, std::span<IEntity* const> targets) override;
};

}  // namespace game
