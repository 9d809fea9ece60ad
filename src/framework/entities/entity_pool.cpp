/*
 * Keeps entities by id while they pass from built to active to released. The Create overloads end
 * in Register, which stores an entity as built; Activate then puts it in the registry, and Release
 * marks it with the time. A released entity can be activated again until Purge drops its entry,
 * which Release triggers when PurgeDue allows it.
 */
#include "framework/entities/entity_pool.h"

#include "framework/engine/engine.h"
#include "framework/entities/template_registry.h"
#include "framework/exceptions.h"

namespace game {

IEntity& EntityPool::Create(EntityId id) { return Create(id, nullptr); }

IEntity& EntityPool::Create(EntityId id, std::shared_ptr<EntityConfig> config) {
  auto entity = engine.NewEntityBuilder().SetId(id).SetConfig(std::move(config)).Build(false);
  Register(entity);
  return *entity;
}

IEntity& EntityPool::Create(std::int64_t templateId, std::string_view name, EntityId id) {
  EntityBuilder builder = engine.NewEntityBuilder();
  builder.SetId(id).SetName(name).SetConfigPath(name).SetTemplate(engine.Templates().TemplateFor(templateId));
  auto entity = builder.Build(false);
  Register(entity);
  // Register stores a fresh entry with default flags, so the mark can only be set afterwards.
  // EntitiesFromOutside uses it to leave this entity out.
  entries.At(id).IsConfigured = true;
  return *entity;
}

void EntityPool::Register(std::shared_ptr<IEntity> entity) {
  if (entries.Contains(entity->Id())) throw EntityAlreadyRegisteredException(*entity);
  constexpr std::size_t most = 250'000;  // limited, because the server can send any number of entities
  // Released entities count too until they are purged. With 249,999 entries one more is accepted,
  // with 250,000 the call throws.
  if (entries.size() >= most) throw InvalidOperationError("too many entities from the server");
  EntityId id = entity->Id();
  entries.Add(id, {std::move(entity)});
}

void EntityPool::Activate(EntityId id) {
  Entry* entry = entries.Find(id);
  if (!entry) throw EntityNotRegisteredException(id);
  std::shared_ptr<IEntity> entity = entry->Entity;
  if (entry->Now == State::Active) throw EntityAlreadyActiveException(*entity);
  IEntityRegistry& registry = EntityRoot::Current().Registry();
  if (registry.HasEntity(id)) throw EntityAlreadyRegisteredException(*entity);
  // A new entity is not reset, because it would lose its listeners, such as groups.
  if (!entity->IsAlive()) Internal(*entity).Reset();
  registry.AddEntity(entity);
  // Set before the component is added, so that code reacting to the component already sees the
  // entity as active.
  entry->Now = State::Active;
  entity->AddComponentOf<EntityRegisteredComponent>();
}

void EntityPool::Release(EntityId id) {
  if (!IsActive(id)) throw EntityNotRegisteredException(id);
  Entry& entry = entries.At(id);
  entry.Now = State::Released;
  entry.ReleasedAt = Time::Now();
  if (PurgeDue()) Purge();
}

IEntity* EntityPool::TryGetEntity(EntityId id) const {
  const Entry* entry = entries.Find(id);
  return entry ? entry->Entity.get() : nullptr;
}

bool EntityPool::IsActive(EntityId id) const {
  const Entry* entry = entries.Find(id);
  return entry && entry->Now == State::Active;
}

std::vector<std::shared_ptr<IEntity>> EntityPool::EntitiesFromOutside() const {
  std::vector<std::shared_ptr<IEntity>> active;
  for (auto& [id, entry] : entries) {
    if (entry.Now == State::Active && !entry.IsConfigured) active.push_back(entry.Entity);
  }
  return active;
}

/// Whether a released entity can be forgotten. It is kept for a while, because unfinished messages may refer to it.
bool EntityPool::Entry::IsExpired() const {
  // A use count of 1 means that only the pool still holds the entity. Released at 100, it is kept
  // at 160 and can expire just after that.
  return Now == State::Released && Time::Now() - ReleasedAt > ReleasedLifetime && Entity.use_count() == 1;
}

void EntityPool::Purge() {
  for (EntityId id : entries.Keys()) {
    if (entries.At(id).IsExpired()) entries.Remove(id);
  }
}

// A true result also restarts the interval, so the caller should purge then. After a purge at 100,
// the answer is false at 159 and true at 160.
bool EntityPool::PurgeDue() {
  double now = Time::Now();
  if (now - lastPurgeTime < CleanupInterval) return false;
  lastPurgeTime = now;
  return true;
}

}  // namespace game
