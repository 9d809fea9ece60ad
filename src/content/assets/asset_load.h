/*
 * Declares the system that loads assets without blocking a frame. Its nodes mirror the stages of a
 * request: asked with options, bundles ready, operation running.
 */
#pragma once

#include "content/assets/load_operation.h"
#include "framework/system.h"

namespace game {

class AssetMemoryCache;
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
  // Becomes complete when the options are added, which is why they come after the request.
  // LoadNowComponent must be there before them, or the request would be taken up here as well.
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
  // Serves both to start the operation once and to poll it in each frame.
  struct LoadingNode : Node {
    Has<AssetRequestComponent> Request;
    Has<AssetLoadingComponent> Loading;
  };
  // Looked up on the request itself. If it is found, the operation is created but not started by
  // this system.
  struct PreloadNode : Node {
    Has<PreloadRequestComponent> Preload;
  };
  // Asks for the request component alone, so that its removal is noticed whatever stage the
  // loading has reached.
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
};

}  // namespace game
