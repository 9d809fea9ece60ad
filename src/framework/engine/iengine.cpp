/*
 * Creates and deletes entities, sends events and looks up nodes through the engine of the current
 * EntityRoot. Except for copies, creation collects its settings in a new EntityBuilder and ends in
 * Build(true). Deletion with an event lets handlers react first, then shares the silent path that
 * unregisters the entity and hands it to the factory. Node look-ups register the node class before
 * they read its entities, so a class first used here also finds entities that already exist.
 */
#include "framework/engine/iengine.h"

#include "framework/engine/engine_parts.h"
#include "framework/engine/internal_systems.h"
#include "framework/entities/template_registry.h"
#include "framework/exceptions.h"
#include "framework/injected.h"

namespace game {
namespace {

Engine::Parts& Current() { return EntityRoot::Current().GetEngine().GetParts(); }
EntityBuilder NewBuilder() { return EntityRoot::Current().GetEngine().NewEntityBuilder(); }

}  // namespace

IEngine::IEngine() : Target(SystemTarget::Create()) {}
IEngine::~IEngine() = default;

IEntity& IEngine::CreateEntity(std::string_view name) { return *NewBuilder().SetName(name).Build(true); }

IEntity& IEngine::CopyEntity(std::string_view name, IEntity& source) {
  if (!Copier) ThrowNullReference("entity copier");
  return Copier->Copy(name, source, NewBuilder());
}

IEntity& IEngine::CreateEntityFromTemplateId(std::int64_t templateId, std::string_view configPath) {
  if (!Templates) ThrowNullReference("template registry");
  return *NewBuilder().SetTemplate(Templates->TemplateFor(templateId)).SetConfigPath(configPath).Build(true);
}

IEntity& IEngine::CreateEntityFromTemplateWithId(std::int64_t templateId, std::string_view configPath, EntityId id) {
  if (!Templates) ThrowNullReference("template registry");
  return *NewBuilder().SetId(id).SetTemplate(Templates->TemplateFor(templateId)).SetConfigPath(configPath).Build(true);
}

// An absent path, id or source leaves the builder untouched, while an empty path is still set.
IEntity& IEngine::Create(const ClassInfo& type, std::optional<std::string_view> configPath, std::optional<EntityId> id,
                         std::shared_ptr<IConfigNode> source) {
  EntityBuilder builder = NewBuilder();
  if (id) builder.SetId(*id);
  if (configPath) builder.SetConfigPath(*configPath);
  builder.SetTemplateByType(type);
  if (source) builder.SetTemplateSource(std::move(source));
  return *builder.Build(true);
}

// Each entity is built completely before the next one. If one of them throws, the entities made
// before it remain.
std::vector<IEntity*> IEngine::CreateAll(const ClassInfo& type, std::string_view configPaths) {
  std::vector<IEntity*> made;
  for (const std::string& path : Injected<IConfigProvider>()->ListPaths(configPaths))
    made.push_back(&Create(type, path));
  return made;
}

void IEngine::DeleteEntityWithEvent(IEntity& entity) {
  // Keeps the object valid for the IsAlive test below, even if a handler deletes the entity during
  // the event.
  std::shared_ptr<IEntity> kept = entity.Share();
  if (!Current().Registry.HasEntity(entity.Id())) throw EntityNotRegisteredException(entity.Id());
  // The server is not notified of the components that are removed now.
  entity.AddComponentIfAbsent<LocalOnlyComponent>();
  ScheduleEventOfType<EntityDeletingEvent>(entity);
  if (entity.IsAlive()) DeleteEntitySilently(entity);  // false if a removal handler has deleted the entity
}

// Sends no event. The entity outlives its removal from the registry, because the share taken here
// is passed on to the factory, which holds it until CleanUp.
void IEngine::DeleteEntitySilently(IEntity& entity) {
  Engine::Parts& parts = Current();
  std::shared_ptr<IEntity> kept = entity.Share();
  parts.Registry.RemoveEntity(entity.Id());
  Internal(entity).Delete();
  parts.Factory.RetireEntity(std::move(kept));
}

void IEngine::ScheduleEvent(EcsEvent& event, IEntity& target) { EventBuilder(event).Attach(target).Schedule(); }

void IEngine::ScheduleEventOnSelf(EcsEvent& event) { ScheduleEvent(event, *Target); }

const EntitySet& IEngine::Matching(const NodeClassInfo& info) {
  Engine::Parts& parts = Current();
  parts.Systems.RegisterNodeType(*info.Description);
  return parts.Nodes.GetMatchingEntities(*info.Description);
}

// Starts from the entities that match info and keeps those that also match the filter, which is
// tested on each entity and not registered. The result is a separate list, so it does not follow
// later changes.
std::vector<IEntity*> IEngine::Filtered(const NodeClassInfo& filter, const NodeClassInfo& info) {
  std::vector<IEntity*> accepted;
  for (IEntity& entity : Matching(info)) {
    if (Internal(entity).MatchesDescription(*filter.Description)) accepted.push_back(&entity);
  }
  return accepted;
}

// Gives one node for each entity, in the order of the set.
std::vector<Node*> IEngine::NodesIn(const NodeClassInfo& info, const EntitySet& entities) {
  std::vector<Node*> nodes;
  nodes.reserve(entities.size());
  for (IEntity& entity : entities) nodes.push_back(&Internal(entity).GetNode(info));
  return nodes;
}

std::vector<Node*> IEngine::InGroup(const NodeClassInfo& info, IEntity& entity, const ClassInfo& type) {
  IComponent* component = entity.TryGetComponent(type);
  // Without the group component the result is empty, and the node class is not registered either.
  if (!component) return {};
  auto& group = Cast<GroupComponent>(*component);
  Current().Systems.RegisterNodeType(*info.Description);
  return NodesIn(info, group.MembersMatching(*info.Description));
}

void IEngine::CheckGroup(const ClassInfo& group) {
  if (!group.Is(ClassOf<GroupComponent>())) throw NotAGroupTypeException(group);
}

}  // namespace game
