#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "framework/injected.h"
#include "net/sharing/net_client.h"

namespace game {

class EntityConfig;
class EntityPool;
class IEngineService;
class IEngineInternal;
class IServerValueSink;

using EntityPointer = std::shared_ptr<IEntity>;
using ComponentPointer = std::shared_ptr<IComponent>;

/// The number of a command, which is its first byte.
enum class CommandId : std::uint8_t {
  SendEvent = 1,
  EntityShare = 2,
  EntityUnshare = 3,
  ComponentAdd = 4,
  ComponentRemove = 5,
  ComponentChange = 6,
  Value = 7,
  Notify = 9,
};

struct SendEventCommand : INetCommand {
  std::shared_ptr<EcsEvent> Event;
  std::vector<EntityPointer> Entities;
  FIELDS(INetCommand, Event, Entities)
  bool operator==(const SendEventCommand& other) const;  // ignores the order of the entities

  void Execute(IEngine* engine) override;
  std::string ToText() const override;
  static inline Injected<EntityPool> Registry;
};

/// Creates an entity that the server shares.
struct EntityShareCommand : INetCommand {
  std::int64_t EntityId = 0;
  std::optional<std::shared_ptr<EntityConfig>> Template;
  std::vector<ComponentPointer> Components;
  std::optional<std::string> Text;
  FIELDS(INetCommand, EntityId, Template, Components, Text)

  EntityPointer Entity;  // null until the entity is created

  IEntity& GetOrCreateEntity();
  std::string TemplateName() const;
  void Execute(IEngine* engine) override;
  std::string ToText() const override;
  static inline Injected<EntityPool> Registry;
};

struct EntityUnshareCommand : INetCommand {
  EntityPointer Entity;
  FIELDS(INetCommand, Entity)

  void Execute(IEngine* engine) override;
  std::string ToText() const override;
  static inline Injected<EntityPool> Registry;
};

/// Base class for commands about one component of an entity.
struct EntityComponentCommand : INetCommand {
  EntityPointer Entity;
  FIELDS(INetCommand, Entity)
};

struct ComponentAddCommand : EntityComponentCommand {
  ComponentPointer Component;
  FIELDS(EntityComponentCommand, Component)
  bool operator==(const ComponentAddCommand& other) const { return Component == other.Component; }

  void Execute(IEngine* engine) override;
  std::string ToText() const override;
};

struct ComponentRemoveCommand : EntityComponentCommand {
  const ClassInfo* ComponentType = nullptr;
  FIELDS(EntityComponentCommand, ComponentType)
  bool operator==(const ComponentRemoveCommand& other) const { return ComponentType == other.ComponentType; }

  void Execute(IEngine* engine) override;
  std::string ToText() const override;
};

struct ComponentChangeCommand : EntityComponentCommand {
  ComponentPointer Component;  // has the new values
  FIELDS(EntityComponentCommand, Component)

  void Execute(IEngine* engine) override;
  std::string ToText() const override;
};

/// Sends a value that belongs to no entity, such as the server's time.
struct ValueCommand : INetCommand {
  std::shared_ptr<Described> Value;
  FIELDS(INetCommand, Value)

  void Execute(IEngine* engine) override;
  bool RunsAtOnce() const override { return true; }
  std::string ToText() const override;
  static inline Injected<IServerValueSink> Sink;
};

/// Sends a message that belongs to no entity. Handlers get it as ServerNotifyEvent.
struct NotifyCommand : INetCommand {
  std::shared_ptr<Described> Payload;
  FIELDS(INetCommand, Payload)

  void Execute(IEngine* engine) override;
  bool RunsAtOnce() const override { return true; }
  std::string ToText() const override;
  static inline Injected<IEngineService> EngineService;
  static inline Injected<IEngineInternal> EngineInternal;
};

struct ServerNotifyEvent : EcsEvent {
  std::shared_ptr<Described> Payload;
  FIELDS(EcsEvent, Payload)
};

}  // namespace game
