/*
 * Keeps loaded assets in two stores, one swept by age and one permanent, and looks in the
 * permanent one first. All lookups go through Find, which drops entries whose asset is gone and
 * renews the time of a timed entry.
 */
#include "content/assets/asset_memory_cache.h"

#include "content/assets/asset_request.h"

namespace game {

Ref<Object> AssetMemoryCache::Find(std::string_view name) {
  if (Ref<Object>* found = Permanent.Find(name)) {
    if (*found) return *found;
    // The search goes on after this, because the timed store may have a live asset of the same
    // name.
    Permanent.Remove(name);
  }
  AssetCacheEntry* found = Timed.Find(name);
  if (!found) return {};
  if (!found->Asset) return Timed.Remove(name), Ref<Object>();
  found->LastUse = Time::Now();
  return found->Asset;
}

bool AssetMemoryCache::Contains(std::string_view name) { return static_cast<bool>(Find(name)); }

Ref<Object> AssetMemoryCache::Get(std::string_view name) {
  Ref<Object> found = Find(name);
  if (!found) throw CacheMissException(name);
  return found;
}

void AssetMemoryCache::Add(std::string_view name, const Ref<Object>& asset, int policy) {
  if (policy == 1 && !Timed.Contains(name)) Timed.Add(std::string(name), {Time::Now(), asset});
  if (policy == 2 && !Permanent.Contains(name)) Permanent.Add(std::string(name), asset);
}

// Policy 2 clears both stores, since requests with different policies can have put the same name
// into each. Policy 1 leaves a permanent entry alone, and other values remove nothing.
void AssetMemoryCache::Remove(std::string_view name, int policy) {
  if (policy == 1 || policy == 2) Timed.Remove(name);
  if (policy == 2) Permanent.Remove(name);
}

bool TryGetCachedAll(std::span<const std::shared_ptr<AssetReference>> references, AssetMemoryCache& cache,
                     std::vector<Ref<Object>>& objects) {
  objects.clear();
  for (auto& reference : references) {
    // On a miss, `objects` still holds the assets found before it, so callers must look at the
    // result first. An empty list gives true.
    if (!cache.Contains(reference->Name)) return false;
    objects.push_back(cache.Get(reference->Name));
  }
  return true;
}

}  // namespace game
