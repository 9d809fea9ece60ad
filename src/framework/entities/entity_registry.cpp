/*
 * Stores entities by id in the order of adding, and lets documents refer to them. The converter
 * turns a configuration path into an id and looks that up in the registry, so an entity must be
 * registered before a document that names it is read.
 */
#include "framework/entities/entity_registry.h"

#include "framework/entities/configured_entities.h"
#include "framework/exceptions.h"

namespace game {

IEntity* EntityRegistry::FindByName(std::string_view name) {
  for (auto& [id, entity] : entities) {
    if (entity->Name() == name) return entity.get();
  }
  return nullptr;
}

void EntityRegistry::RemoveEntity(EntityId id) {
  if (!entities.Remove(id)) throw EntityNotRegisteredException(id);
}

bool EntityRegistry::HasEntity(EntityId id) const { return entities.Contains(id); }

void EntityRegistry::AddEntity(std::shared_ptr<IEntity> entity) {
  if (HasEntity(entity->Id())) throw EntityAlreadyRegisteredException(*entity);
  // The id is read first, because the order in which arguments are evaluated is not fixed and the
  // pointer is moved from in the call.
  EntityId id = entity->Id();
  entities.Add(id, std::move(entity));
}

IEntity& EntityRegistry::GetEntity(EntityId id) { return *entities.At(id); }

std::vector<std::shared_ptr<IEntity>> EntityRegistry::AllEntities() const { return entities.Values(); }

bool EntityYamlConverter::Accepts(const std::type_info& type) const { return type == typeid(std::shared_ptr<IEntity>); }

void EntityYamlConverter::Read(const ConfigValue& source, void* value) {
  const std::string* path = source.Text();
  if (!path) throw InvalidCastError("expected the configuration path of an entity");
  *static_cast<std::shared_ptr<IEntity>*>(value) = registry.GetEntity(ConfigEntityIds::IdForPath(*path)).Share();
}

ConfigValue EntityYamlConverter::Write(const void*) {
  throw NotImplementedError("entities cannot be written to documents");
}

}  // namespace game
