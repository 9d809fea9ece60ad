#pragma once

#include "framework/entities/entity_internal.h"

namespace game {

class EntityConfig;
class IEngineService;

/// Holds entities whose ids come from outside, such as from the server. An entity is created once. It can be activated
/// and released several times.
class EntityPool {
 public:
  static constexpr float CleanupInterval = 60, ReleasedLifetime = 60;  // seconds

  explicit EntityPool(IEngineService& engine) : engine(engine) {}

  IEntity& Create(EntityId id);
  IEntity& Create(EntityId id, std::shared_ptr<EntityConfig> config);
  // `name` is also the configuration path.
  IEntity& Create(std::int64_t templateId, std::string_view name, EntityId id);
  // Throws EntityAlreadyRegisteredException.
  void Register(std::shared_ptr<IEntity> entity);

  void Activate(EntityId id);  // adds the entity to the engine; throws if it is unknown or already active
  void Release(EntityId id);   // call after the engine has deleted the entity; throws if it was not active
  IEntity* TryGetEntity(EntityId id) const;  // also finds released entities
  bool IsActive(EntityId id) const;
  /// Returns the active entities in the order of creation, without those of the configuration.
  std::vector<std::shared_ptr<IEntity>> EntitiesFromOutside() const;

  void Purge();     // removes entities that were released long ago
  bool PurgeDue();  // true once per CleanupInterval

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
