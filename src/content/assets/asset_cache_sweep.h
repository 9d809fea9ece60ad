/*
 * Declares the system that fills the memory cache from answered requests and empties it again by
 * age.
 */
#pragma once

#include "framework/system.h"

namespace game {

class AssetMemoryCache;
struct AssetLoadOptions;
struct AssetRequestComponent;
struct LoadedAssetComponent;

/// Puts loaded assets into the memory cache, and removes unused assets.
class AssetCacheSweepSystem : public EntityLookup {
 public:
  static constexpr int CacheSeconds = 300;

  struct CacheNode : Node {
    Has<AssetMemoryCache> Memory;
  };
  // All three are needed: the request has the name under which the asset is stored, and the
  // options have the cache policy. A component delivered to an owner does not match by itself.
  struct LoadedNode : Node {
    Has<AssetRequestComponent> Request;
    Has<AssetLoadOptions> Options;
    Has<LoadedAssetComponent> Loaded;
  };

  AssetCacheSweepSystem();
  void CacheLoadedAsset(ComponentAddedEvent& event, LoadedNode& request, All<CacheNode> content);
  void Sweep(FrameEvent& event, CacheNode& content);
};

}  // namespace game
