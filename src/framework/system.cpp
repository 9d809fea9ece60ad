/*
 * Connects a system to the engine parts it works with, and answers entity lookups from the
 * registry of the current EntityRoot.
 */
#include "framework/system.h"

#include "framework/engine/engine_parts.h"

namespace game {

EcsSystem::EcsSystem() = default;
EcsSystem::~EcsSystem() = default;

void EcsSystem::BindToEngine(ITemplateRegistry* templates, EventScheduler& scheduler) {
  Templates = templates;
  Scheduler = &scheduler;
  Copier = std::make_unique<EntityCopier>();
}

void EntityLookup::BindToEngine(ITemplateRegistry* templates, EventScheduler& scheduler) {
  // The base call stores the templates and the scheduler and makes a copier that belongs to this
  // system alone.
  EcsSystem::BindToEngine(templates, scheduler);
  Logger = &Log::LoggerForObject(*this);
}

IEntity& EntityLookup::GetEntityById(EntityId id) { return EntityRoot::Current().Registry().GetEntity(id); }
bool EntityLookup::HasEntity(EntityId id) {  // the shared target is not an entity, and its id means "no entity"
  return id != SystemTarget::SharedId && EntityRoot::Current().Registry().HasEntity(id);
}

}  // namespace game
