#pragma once

#include "framework/component.h"

namespace game {

struct CacheMissException : KeyNotFoundError {
  explicit CacheMissException(std::string_view key)
      : KeyNotFoundError("the asset is not in memory: " + std::string(key)) {}
};

struct PrefixedMessageException : Error {
  explicit PrefixedMessageException(std::string_view text) : Error("asset cache: " + std::string(text)) {}
};

/// How often the cache was asked for the assets of each bundle.
struct BundleStats {
  OrderedMap<std::string, std::int32_t> UsesByName;
  std::int32_t Hits = 0, Misses = 0;
};

struct AssetCacheEntry {
  float LastUse;
  Ref<Object> Asset;
};

/// Loaded assets by their names, on the entity of the content. Destroyed ones count as absent.
class AssetMemoryCache : public PlainComponent {
 public:
  OrderedMap<std::string, AssetCacheEntry> Timed;  // while they are used
  OrderedMap<std::string, Ref<Object>> Permanent;

  bool Contains(std::string_view name);                                   // counts as a use
  Ref<Object> Get(std::string_view name);                                 // CacheMissException
  void Add(std::string_view name, const Ref<Object>& asset, int policy);  // of AssetLoadOptions
  void Remove(std::string_view name, int policy);

 private:
  Ref<Object> Find(std::string_view name);
};

/// Whether the cache has all of them; then `objects` are theirs, in order.
bool TryGetCachedAll(std::span<const std::shared_ptr<class AssetReference>> references, AssetMemoryCache& cache,
                     std::vector<Ref<Object>>& objects);

}  // namespace game
