/*
 * Stores each answered asset in the memory cache under its catalogue name, and each frame drops
 * the timed entries that have gone unused for too long.
 */
#include "content/assets/asset_cache_sweep.h"

#include "content/assets/asset_memory_cache.h"
#include "content/assets/asset_request.h"

namespace game {

AssetCacheSweepSystem::AssetCacheSweepSystem() {
  On<&AssetCacheSweepSystem::CacheLoadedAsset>();
  On<&AssetCacheSweepSystem::Sweep>();
}
INSTALL("CatalogueFetchStep.RegisterSystems", 1, AssetCacheSweepSystem);

void AssetCacheSweepSystem::CacheLoadedAsset(ComponentAddedEvent&, LoadedNode& request, All<CacheNode> content) {
  if (!request.Loaded->Asset) return;
  // Answers from memory pass here too. Add then leaves an entry that its store already has as it
  // is.
  content->Memory->Add(request.Request->Reference->Name, request.Loaded->Asset, request.Options->CachePolicy);
}

void AssetCacheSweepSystem::Sweep(FrameEvent&, CacheNode& content) {
  auto& timed = content.Memory->Timed;
  for (const std::string& name : timed.Keys()) {
    // An entry last used at second 100 is removed in the first frame at or after second 400.
    if (timed.At(name).LastUse + CacheSeconds <= Time::Now()) timed.Remove(name);
  }
}

}  // namespace game
