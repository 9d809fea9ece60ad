#pragma once

#include "content/bundles/bundle_jobs.h"
#include "framework/needs/config.h"
#include "framework/system.h"

namespace game {

struct AssetRequestComponent;
struct BattleComponent;
struct BundleCacheComponent;

/// On the entity of the catalogue, until all bundles are preloaded.
struct PreloadingComponent : PlainComponent {};

/// Downloads bundles in the background before they are needed.
class BundlePreloadSystem : public EntityLookup {
 public:
  struct CacheNode : Node {
    Has<CatalogComponent> Catalog;
    Has<BundleCacheComponent> Cache;
  };
  struct PreloadingNode : Node {
    Has<PreloadingComponent> Preloading;
  };
  struct PreloadNode : Node {
    Has<PreloadRequestComponent> Preload;
  };
  struct BattleNode : Node {
    Has<BattleComponent> Battle;
  };

  static constexpr std::string_view ConfigPath = "preload", ConfigKey = "assets";  // document that lists the assets

  BundlePreloadSystem();
  void PreloadBundles(ComponentAddedEvent& event, CacheNode& content);
  void EndPreload(FrameEvent& event, PreloadingNode& content, All<NodeList<PreloadNode>> requests);
  void DeletePreloadRequests(ComponentAddedEvent& event, BattleNode& battle, All<NodeList<PreloadNode>> requests);

  static inline Injected<IConfigProvider> ConfigProvider;

 private:
  void CreateRequest(std::shared_ptr<AssetRequestComponent> request, int priority);
};

}  // namespace game
