#pragma once

#include "framework/entities/entity_internal.h"
#include "framework/needs/config.h"

namespace game {

/// Holds the registered entities of an engine.
class IEntityRegistry {
 public:
  virtual ~IEntityRegistry() = default;
  virtual IEntity* FindByName(std::string_view name) = 0;  // the first match; null for an unknown name
  virtual void RemoveEntity(EntityId id) = 0;              // throws EntityNotRegisteredException
  virtual bool HasEntity(EntityId id) const = 0;
  virtual void AddEntity(std::shared_ptr<IEntity> entity) = 0;            // throws EntityAlreadyRegisteredException
  virtual IEntity& GetEntity(EntityId id) = 0;                            // throws KeyNotFoundError
  virtual std::vector<std::shared_ptr<IEntity>> AllEntities() const = 0;  // a copy, in the order of adding
};

class EntityRegistry : public IEntityRegistry {
 public:
  IEntity* FindByName(std::string_view name) override;
  void RemoveEntity(EntityId id) override;
  bool HasEntity(EntityId id) const override;
  void AddEntity(std::shared_ptr<IEntity> entity) override;
  IEntity& GetEntity(EntityId id) override;
  std::vector<std::shared_ptr<IEntity>> AllEntities() const override;

 private:
  OrderedMap<EntityId, std::shared_ptr<IEntity>> entities;
};

/// Reads fields of type std::shared_ptr<IEntity> from documents, which name an entity by its configuration path.
class EntityYamlConverter : public IYamlTypeConverter {
 public:
  explicit EntityYamlConverter(IEntityRegistry& registry) : registry(registry) {}
  bool Accepts(const std::type_info& type) const override;
  void Read(const ConfigValue& source, void* value) override;
  ConfigValue Write(const void* value) override;  // throws NotImplementedError

 private:
  IEntityRegistry& registry;
};

}  // namespace game
