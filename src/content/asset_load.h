/*
 * Declares how asset requests, which are entities, get their answer from memory or from an open
 * bundle. A request without LoadNowComponent goes to the system that spreads the work over frames:
 * its handlers follow the request from its arrival through BundlesLoadedEvent to an operation that
 * is started and then looked at each frame. A request with that component goes to the system that
 * has only the first two steps and no operation to wait for.
 */
#pragma once

#include "framework/system.h"

namespace platform {
class AssetBundle;
struct AssetBundleRequest;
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

/// The load of one asset, spread over frames.
struct IAssetLoadOperation {
  virtual ~IAssetLoadOperation() = default;
  // Separate from construction, so an operation can be stored in AssetLoadingComponent first and
  // started by a handler afterwards.
  virtual void Start() = 0;
  virtual bool IsStarted() const = 0;
  virtual bool IsDone() const = 0;
  virtual Ref<Object> Result() const = 0;      // none before the end, and for scenes
  virtual const std::string& Key() const = 0;  // the asset's path
};

/// Loads from an open bundle. A bundle of scenes has nothing to load: the scene loader knows its scenes now.
class AssetLoadOperation final : public IAssetLoadOperation {
 public:
  AssetLoadOperation(Ref<platform::AssetBundle> bundle, std::string path, const ClassInfo& type)
      : bundle(std::move(bundle)), path(std::move(path)), type(type) {}
  void Start() override;
  bool IsStarted() const override { return isStarted; }
  bool IsDone() const override;
  Ref<Object> Result() const override;
  const std::string& Key() const override { return path; }

 private:
  Ref<platform::AssetBundle> bundle;
  std::string path;
  // Held by reference, so the ClassInfo has to outlive the operation.
  const ClassInfo& type;
  std::shared_ptr<platform::AssetBundleRequest> loadRequest;
  bool isSceneBundle = false, isStarted = false;
};

/// On a request whose bundles are open.
struct AssetLoadingComponent : PlainComponent {
  // Held through the interface, so the handlers need not know what kind of load it is.
  std::shared_ptr<IAssetLoadOperation> Operation;
};

/// Answers requests over several frames.
class AsyncAssetLoadSystem : public EntityLookup {
 public:
  struct CatalogueNode : Node {
    Has<CatalogComponent> Catalog;
    Has<AssetMemoryCache> Memory;
  };
  struct RequestNode : Node {
    Has<AssetRequestComponent> Request;
    Has<AssetLoadOptions> Options;
    // AssetLoadSystem asks for this same component to be present, so at any moment a request
    // matches one of the two systems and not both.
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
  // Asks for nothing but the request, so the four Remove handlers apply at whatever stage the
  // request ends.
  struct AskedNode : Node {
    Has<AssetRequestComponent> Request;
  };

  AsyncAssetLoadSystem();
  void RequestAsset(ComponentAddedEvent& event, RequestNode& request, All<CatalogueNode> content);
  void StartAssetLoad(BundlesLoadedEvent& event, ReadyNode& request, All<CatalogueNode> content);
  // The preload part is optional, so requests with and without PreloadRequestComponent both start
  // here.
  void StartOperation(ComponentAddedEvent& event, LoadingNode& request, Self<Optional<PreloadNode>> preload);
  // Tied to the frame, because an operation offers IsDone to ask and no callback.
  void CompleteAssetLoad(FrameEvent& event, LoadingNode& request);
  void RemoveLoading(ComponentRemovedEvent& event, AskedNode& request);
  void RemoveBundleLoad(ComponentRemovedEvent& event, AskedNode& request);
  void RemoveProgress(ComponentRemovedEvent& event, AskedNode& request);
  void RemoveAnswer(ComponentRemovedEvent& event, AskedNode& request);

  /// Answers from memory; false when the asset is not there.
  static bool AnswerFromMemory(IEntity& request, const AssetEntry& asset, AssetMemoryCache& memory);
  static Ref<platform::AssetBundle> BundleFor(const AssetEntry& asset, const BundleLoadComponent& load);
};

/// Answers the requests that cannot wait.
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
  // Waits for BundlesLoadedEvent even though the request is urgent, since an asset can only be
  // read from a bundle that is open.
  void LoadAssetNow(BundlesLoadedEvent& event, ReadyNode& request, All<CatalogueNode> content);
};

}  // namespace game
