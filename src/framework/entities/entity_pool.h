#pragma once

#include "framework/entities/entity_internal.h"

namespace game {

class EntityConfig;
class IEngineService;

/// Entities with ids that somebody else chose, such as the server: built once, made live, released, made live again.
class EntityPool {
 public:
  static constexpr float CleanupInterval = 60, ReleasedLifetime = 60;  // seconds

  explicit EntityPool(IEngineService& engine) : engine(engine) {}

  IEntity& Create(EntityId id);
  IEntity& Create(EntityId id, std::shared_ptr<EntityConfig> config);
  IEntity& Create(std::int64_t templateId, std::string_view name, EntityId id);  // the name is its configuration path
  void Register(std::shared_ptr<IEntity> entity);                                // EntityAlreadyRegisteredException

  void Activate(EntityId id);  // live in the engine from now on; EntityNotRegistered-, EntityAlreadyActiveException
  void Release(EntityId id);   // the engine has deleted it; EntityNotRegisteredException unless it was active
  IEntity* TryGetEntity(EntityId id) const;  // released ones too
  bool IsActive(EntityId id) const;
  /// Live ones but for those of the configuration, in the order in which they were built.
  std::vector<std::shared_ptr<IEntity>> EntitiesFromOutside() const;

  void Purge();     // forgets entities that were released long ago
  bool PurgeDue();  // true once in an interval

 private:
  enum class State { Built, Active, Released };
  struct Entry {
    std::shared_ptr<IEntity> Entity;
    State Now = State::Built;
    double ReleasedAt = 0;
    bool IsConfigured = false;
    bool IsExpired() const;
  };
  IEngineService& engine;
  OrderedMap<EntityId, Entry> entries;
  double lastPurgeTime = 0;
};

}  // namespace game
