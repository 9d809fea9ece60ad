/*
 * Gives configured entities their ids and creates them at loading. Load reads the list under the
 * root path, skips entries whose document does not exist, and creates and then activates an entity
 * in the pool for each of the others.
 */
#include "framework/entities/configured_entities.h"

#include "framework/entities/entity_pool.h"
#include "framework/injected.h"
#include "framework/needs/config.h"

namespace game {
namespace {

struct ConfiguredEntry : Described {
  std::string Path;        // path of the entity's document
  std::int64_t Value = 0;  // id of the entity's template
  FIELDS(Described, Path, Value)
};

constexpr std::string_view IdKey = "id";

Injected<IConfigProvider> config;
Injected<EntityPool> pool;

/// Calculates the FNV-1a hash of a text.
std::int32_t StableHash(std::string_view text) {
  // Unsigned arithmetic wraps by definition; the final cast can make the id negative.
  std::uint32_t hash = 2166136261u;
  for (unsigned char byte : text) hash = (hash ^ byte) * 16777619u;
  return static_cast<std::int32_t>(hash);
}

}  // namespace

std::int32_t ConfigEntityIds::IdForPath(std::string_view given) {
  std::string path(given);
  // Different spellings of a path must give one id: "\doors\gate\" becomes "doors/gate". Changing
  // these steps changes the calculated ids.
  std::replace(path.begin(), path.end(), '\\', '/');
  if (path.starts_with('/')) path.erase(0, 1);
  if (path.ends_with('/')) path.pop_back();
  if (config->HasConfig(path)) {
    auto node = config->GetConfig(path);
    // An id written in the document takes precedence over the hash.
    if (node->HasKey(IdKey)) return ParseInt32(node->GetString(IdKey));
  }
  return StableHash(path);
}

void ConfiguredEntityLoader::Load() {
  if (!config->HasConfig(RootPath)) return;
  for (const auto& node : config->GetConfig(RootPath)->GetNodes(ListKey)) {
    auto entry = node->GetObjectOf<ConfiguredEntry>();
    if (!config->HasConfig(entry->Path)) continue;
    IEntity& entity = pool->Create(entry->Value, entry->Path, IdForPath(entry->Path));
    pool->Activate(entity.Id());
  }
}

}  // namespace game
