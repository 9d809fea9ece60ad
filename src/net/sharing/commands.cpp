/*
 * Carries out network commands on the game's entities and describes them as text. Sharing an
 * entity creates or reuses it, activates its id and fills in its components; the component
 * commands then alter it, and unsharing deletes it and releases the id. The registry of active ids
 * links these steps: an entity that is dead while its id is still active was deleted by the game
 * first, and component commands for it are dropped quietly.
 */
#include "net/sharing/commands.h"

#include <algorithm>

#include "framework/engine/engine.h"
#include "framework/entities/debug_text.h"
#include "framework/entities/entity_builder.h"
#include "framework/entities/entity_pool.h"
#include "framework/entities/template_registry.h"
#include "framework/exceptions.h"
#include "framework/needs/log.h"
#include "net/protocol/member_attributes.h"
#include "net/sharing/server_values.h"

namespace game {

PROTOCOL_ORDER(SendEventCommand, Event, 1);
PROTOCOL_ORDER(EntityShareCommand, EntityId, 1);
PROTOCOL_ORDER(EntityShareCommand, Template, 2);
PROTOCOL_ORDER(EntityShareCommand, Components, 3);
PROTOCOL_ORDER(EntityComponentCommand, Entity, 1);

namespace {

IEntityInternal& Known(const EntityPointer& entity) {
  // Tests only for null; whether the entity is shared is left to the caller.
  if (!entity) ThrowNullReference("entity");
  return Internal(*entity);
}

/// Whether the game has already deleted the entity, although the server still shares it.
bool HasEnded(const EntityPointer& entity) {
  // Null gives false, so that the caller goes on to Known, which throws.
  return entity && !entity->IsAlive() && EntityUnshareCommand::Registry->IsActive(entity->Id());
}

template <class T>
std::string_view NameOfClass(const std::shared_ptr<T>& object) {
  return object ? ClassOf(*object).Name : "none";
}

}  // namespace

void SendEventCommand::Execute(IEngine*) {
  std::vector<IEntity*> targets;
  if (!Event) ThrowNullReference("event");
  for (auto& entity : Entities) {
    IEntity* target = &Known(entity);
    // An entity that is listed twice gets the event once.
    if (std::ranges::find(targets, target) != targets.end()) continue;
    targets.push_back(target);
    // An unshared target only causes a warning; it is already in the list and still gets the
    // event.
    if (Registry->IsActive(entity->Id())) continue;
    Log::LoggerOf<SendEventCommand>().Warn(
        FormatText("{0} was sent to entity {1}, which the server does not share", NameOfClass(Event), entity->Id()));
  }
  EntityRoot::Current().Send(*Event, targets);  // does not send the event back to the server
}

bool SendEventCommand::operator==(const SendEventCommand& other) const {
  // The event must be the same object, while the order of the entities does not matter: {A, B}
  // equals {B, A}, but {A, A, B} differs from {A, B, B}.
  return Event == other.Event &&
         std::is_permutation(Entities.begin(), Entities.end(), other.Entities.begin(), other.Entities.end());
}

std::string SendEventCommand::ToText() const {
  std::string text = FormatText("event {0} to", NameOfClass(Event));
  for (auto& entity : Entities) text += FormatText(" {0}", entity);
  return text;
}

IEntity& EntityShareCommand::GetOrCreateEntity() {
  // A missing template and a null one are treated alike.
  auto config = Template.value_or(nullptr);
  IEntity* entity = Registry->TryGetEntity(EntityId);
  if (entity) {
    // An entity that already exists under this id is kept and takes over the new template.
    Internal(*entity).SetTemplate(std::move(config));
  } else {
    entity = &Registry->Create(EntityId, std::move(config));
  }
  Entity = entity->Share();
  return *entity;
}

std::string EntityShareCommand::TemplateName() const {
  auto config = Template.value_or(nullptr);
  return config && config->Template ? config->Template->Name() : std::string();
}

void EntityShareCommand::Execute(IEngine*) {
  IEntity& entity = GetOrCreateEntity();
  // Text is dereferenced only if it is not empty, and so surely has a value.
  entity.SetName(Text.value_or("").empty() ? TemplateName() : *Text);
  // Comes before the components, so that handlers which run as they are added find the entity
  // active.
  Registry->Activate(EntityId);
  for (auto& component : Components) {
    const ClassInfo& type = ClassOf(*component);
    // If a handler of component A adds B, and B is next in the list, the server's B replaces it.
    // Classes with MakeKeyed are added in any case.
    const bool isHere = !type.MakeKeyed && entity.HasComponent(type);  // added by a handler of an earlier component
    // The cast to void gives both branches the same type, as the conditional operator requires.
    isHere ? Internal(entity).ReplaceComponent(component) : (void)Internal(entity).AddSharedComponent(component);
  }
}

std::string EntityShareCommand::ToText() const {
  std::string text = FormatText("share {0} ({1}) with", EntityId, Entity);
  for (auto& component : Components) text += FormatText(" {0}", NameOfClass(component));
  return text;
}

void EntityUnshareCommand::Execute(IEngine* engine) {
  // Copied first, because the id is still needed after the entity is deleted.
  const game::EntityId id = Known(Entity).Id();
  if (!Registry->IsActive(id)) throw EntityNotRegisteredException(id);
  if (!engine) ThrowNullReference("engine");
  if (Entity->IsAlive()) engine->DeleteEntity(*Entity);  // the game may have deleted the entity already
  // Released last, so that the id stays active while the deletion runs.
  Registry->Release(id);
}

std::string EntityUnshareCommand::ToText() const { return FormatText("unshare {0}", Entity); }

// The server and the game can change a component at the same time. A component that is already added or removed is
// therefore not an error.

void ComponentAddCommand::Execute(IEngine*) {
  if (HasEnded(Entity)) return;
  IEntityInternal& entity = Known(Entity);
  if (!Component) ThrowNullReference("component");
  const ClassInfo& type = ClassOf(*Component);
  // The server's component takes the place of the game's. A tolerant one stays, and the add below
  // has to cope with it.
  if (entity.HasComponent(type) && !type.Is(ClassOf<TolerantComponentMarker>())) entity.RemoveSharedComponent(type);
  // Tested again, because the removal may have ended the entity, and because HasEnded lets a dead
  // entity pass when its id is no longer active.
  if (entity.IsAlive()) entity.AddSharedComponent(Component);
}

std::string ComponentAddCommand::ToText() const { return FormatText("add {0} to {1}", NameOfClass(Component), Entity); }

void ComponentRemoveCommand::Execute(IEngine*) {
  if (!ComponentType) ThrowNullReference("component type");
  if (HasEnded(Entity)) return;
  IEntityInternal& entity = Known(Entity);
  // If the game has removed the component already, nothing is left to do.
  if (entity.HasComponent(*ComponentType)) entity.RemoveSharedComponent(*ComponentType);
}

std::string ComponentRemoveCommand::ToText() const { return FormatText("remove {0} from {1}", ComponentType, Entity); }

void ComponentChangeCommand::Execute(IEngine*) {
  if (!Component) ThrowNullReference("component");
  if (HasEnded(Entity)) return;
  IEntityInternal& entity = Known(Entity);
  const bool isHere = entity.HasComponent(ClassOf(*Component));
  // When the game has removed the component in the meantime, the server's change brings it back.
  isHere ? entity.ReplaceComponent(Component) : (void)entity.AddSharedComponent(Component);
}

std::string ComponentChangeCommand::ToText() const {
  // The cast gives null both for a missing component and for one that is not Described; the text
  // then ends after the colon.
  auto* object = dynamic_cast<Described*>(Component.get());
  return FormatText("change {0}: {1}", Entity, object ? DebugText::DescribeObject(*object) : std::string());
}

void ValueCommand::Execute(IEngine*) { Sink->Set(Value); }

std::string ValueCommand::ToText() const { return FormatText("value {0}", NameOfClass(Value)); }

void NotifyCommand::Execute(IEngine*) {
  ServerNotifyEvent event;
  event.Payload = Payload;
  // Handed to the engine's schedule, unlike the event in SendEventCommand, which is sent within
  // Execute.
  EngineService->GetEngine().ScheduleEvent(event, EngineInternal->SharedTarget());
}

std::string NotifyCommand::ToText() const { return FormatText("notify {0}", NameOfClass(Payload)); }

}  // namespace game
