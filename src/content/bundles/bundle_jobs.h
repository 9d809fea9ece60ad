#pragma once

#include "content/bundles/bundle_catalog.h"
#include "framework/event.h"
#include "framework/group.h"

namespace platform {
class AssetBundle;
}

namespace game {

struct BundleRequest;

/// Marks a worker: an entity that downloads one bundle at a time.
struct BundleWorkerComponent : PlainComponent {};
struct IdleWorkerComponent : PlainComponent {};

/// On the content entity: the number of workers.
struct WorkerCountComponent : PlainComponent {
  int Target = 0, Initial = 0;
  FIELDS(PlainComponent, Target, Initial)
};

/// On a worker that is downloading a bundle.
struct BundleJobComponent : PlainComponent {
  std::optional<BundleRef> Bundle;
  float StartTime = 0;  // real time when the task started
  std::shared_ptr<BundleRequest> Request;
  bool IsReported = false;  // whether a failure was reported
};

// Sent to the worker.
struct BundleJobSucceededEvent : EcsEvent {};
struct BundleFetchInterruptedEvent : EcsEvent {};  // the download failed after it had started
struct BundleFetchFailedEvent : EcsEvent {};

// Sent to the content entity.
struct BundleCacheFullEvent : EcsEvent {};  // the disk has no room for the missing bundles
struct BundleCacheErrorEvent : EcsEvent {};

/// Groups a request and its workers. The key is the id of the request.
class BundleLoadGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

struct BundleLoadComponent : PlainComponent {
  bool Done = false;
  OrderedSet<BundleRef> Needed;
  std::vector<BundleRef> Remaining;  // neither loaded nor assigned to a worker
  OrderedSet<BundleRef> InFlight;    // assigned to a worker
  OrderedMap<BundleRef, Ref<platform::AssetBundle>> Loaded;
  std::string ToText() const;

  static void Begin(IEntity& request, const AssetEntry& asset, bool ownBundleFirst);
  static void End(IEntity& request);  // also removes the group and the priority
};

/// On a request that only downloads the bundles of its asset, without loading the asset.
struct PreloadRequestComponent : PlainComponent {};

/// Requests with a higher priority are served first.
struct LoadPriorityComponent : PlainComponent {
  int Priority = 0;
  FIELDS(PlainComponent, Priority)
};

/// On a request: the download progress of its bundles, for loading screens.
struct BundleProgressComponent : PlainComponent {
  OrderedMap<BundleRef, float> BundleProgress;
  std::int64_t TotalBytes = 0, LoadedBytes = 0;
  float Progress = 0;
};

// Sent to the request.
struct BundlesPendingEvent : EcsEvent {};  // in every frame until all bundles are loaded
struct BundlesLoadedEvent : EcsEvent {};

}  // namespace game
