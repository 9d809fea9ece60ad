#pragma once

#include "content/assets/load_operation.h"
#include "framework/system.h"

namespace platform {
class AssetBundle;
}  // namespace platform

namespace game {

class AssetMemoryCache;
struct AssetEntry;
struct AssetLoadOptions;
struct AssetRequestComponent;
struct BundleLoadComponent;
struct BundlesLoadedEvent;
struct CatalogComponent;
struct LoadNowComponent;
struct PreloadRequestComponent;

/// Loads requested assets over several frames.
class AsyncAssetLoadSystem : public EntityLookup {
 public:
  struct CatalogueNode : Node {
    Has<CatalogComponent> Catalog;
    Has<AssetMemoryCache> Memory;
  };
  struct RequestNode : Node {
    Has<AssetRequestComponent> Request;
    Has<AssetLoadOptions> Options;
    Lacks<LoadNowComponent> Later;
  };
  struct ReadyNode : Node {
    Has<AssetRequestComponent> Request;
    Has<BundleLoadComponent> Load;
    Lacks<LoadNowComponent> Later;
  };
  struct LoadingNode : Node {
    Has<AssetRequestComponent> Request;
    Has<AssetLoadingComponent> Loading;
  };
  struct PreloadNode : Node {
    Has<PreloadRequestComponent> Preload;
  };
  struct AskedNode : Node {
    Has<AssetRequestComponent> Request;
  };

  AsyncAssetLoadSystem();
  void RequestAsset(ComponentAddedEvent& event, RequestNode& request, All<CatalogueNode> content);
  void StartAssetLoad(BundlesLoadedEvent& event, ReadyNode& request, All<CatalogueNode> content);
  void StartOperation(ComponentAddedEvent& event, LoadingNode& request, Self<Optional<PreloadNode>> preload);
  void CompleteAssetLoad(FrameEvent& event, LoadingNode& request);
  void RemoveLoading(ComponentRemovedEvent& event, AskedNode& request);
  void RemoveBundleLoad(ComponentRemovedEvent& event, AskedNode& request);
  void RemoveProgress(ComponentRemovedEvent& event, AskedNode& request);
  void RemoveAnswer(ComponentRemovedEvent& event, AskedNode& request);

  /// Answers a request from the memory cache. Returns false if the asset is not there.
  static bool AnswerFromMemory(IEntity& request, const AssetEntry& asset, AssetMemoryCache& memory);
  static Ref<platform::AssetBundle> BundleFor(const AssetEntry& asset, const BundleLoadComponent& load);
};

/// Loads assets that are needed immediately, within one frame.
class AssetLoadSystem : public EntityLookup {
 public:
  struct CatalogueNode : Node {
    Has<CatalogComponent> Catalog;
    Has<AssetMemoryCache> Memory;
  };
  struct RequestNode : Node {
    Has<AssetRequestComponent> Request;
    Has<AssetLoadOptions> Options;
    Has<LoadNowComponent> Now;
  };
  struct ReadyNode : Node {
    Has<AssetRequestComponent> Request;
    Has<BundleLoadComponent> Load;
    Has<LoadNowComponent> Now;
  };

  AssetLoadSystem();
  void RequestAsset(ComponentAddedEvent& event, RequestNode& request, All<CatalogueNode> content);
  void LoadAssetNow(BundlesLoadedEvent& event, ReadyNode& request, All<CatalogueNode> content);
};

}  // namespace game
