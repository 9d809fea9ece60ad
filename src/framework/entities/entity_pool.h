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
  void Activate(EntityId id);                                                    // live in the engine from now on
  void Release(EntityId id);
  IEntity* TryGetEntity(EntityId id) const;
  bool IsActive(EntityId id) const;
  bool PurgeDue();
  void Purge();

 private:
  enum class State { Built, Active, Released };
  struct Entry {
    std::shared_ptr<IEntity> Entity;
    State Now = State::Built;
    double ReleasedAt = 0;
    bool IsExpired() const;
  };
  IEngineService& engine;
  OrderedMap<EntityId, Entry> entries;
  double lastPurgeTime = 0;
};

}  // namespace game
