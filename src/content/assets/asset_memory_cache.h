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

/// Counts how often each bundle's assets were requested from the cache.
struct BundleStats {
  OrderedMap<std::string, std::int32_t> UsesByName;
  std::int32_t Hits = 0, Misses = 0;
};

struct AssetCacheEntry {
  float LastUse;
  Ref<Object> Asset;
};

/// Holds loaded assets by name, on the content entity. Destroyed assets count as missing.
class AssetMemoryCache : public PlainComponent {
 public:
  OrderedMap<std::string, AssetCacheEntry> Timed;  // removed after a while without use
  OrderedMap<std::string, Ref<Object>> Permanent;

  bool Contains(std::string_view name);    // counts as a use
  Ref<Object> Get(std::string_view name);  // throws CacheMissException
  // `policy` is the CachePolicy of AssetLoadOptions.
  void Add(std::string_view name, const Ref<Object>& asset, int policy);
  void Remove(std::string_view name, int policy);

 private:
  Ref<Object> Find(std::string_view name);
};

/// Whether the cache has all of the assets. If so, `objects` gets them in the same order.
bool TryGetCachedAll(std::span<const std::shared_ptr<class AssetReference>> references, AssetMemoryCache& cache,
                     std::vector<Ref<Object>>& objects);

}  // namespace game
