#pragma once

#include "content/bundles/bundle_catalog.h"
#include "framework/event.h"
#include "framework/group.h"

namespace platform {
class AssetBundle;
}

namespace game {

struct BundleRequest;

/// Workers are entities that fetch one bundle at a time.
struct BundleWorkerComponent : PlainComponent {};
struct IdleWorkerComponent : PlainComponent {};

/// On the entity of the content: how many workers there should be.
struct WorkerCountComponent : PlainComponent {
  int Target = 0, Initial = 0;
  FIELDS(PlainComponent, Target, Initial)
};

/// On a busy worker.
struct BundleJobComponent : PlainComponent {
  std::optional<BundleRef> Bundle;
  float StartTime = 0;  // real time, once the task has begun
  std::shared_ptr<BundleRequest> Request;
  bool IsReported = false;  // its failure
};

// Sent to the worker.
struct BundleJobSucceededEvent : EcsEvent {};
struct BundleFetchInterruptedEvent : EcsEvent {};  // it broke off on the way
struct BundleFetchFailedEvent : EcsEvent {};

// Sent to the entity of the content.
struct BundleCacheFullEvent : EcsEvent {};  // the disk has no room for the bundles that are missing
struct BundleCacheErrorEvent : EcsEvent {};

/// A request and the workers that serve it. The key is the request's id.
class BundleLoadGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

struct BundleLoadComponent : PlainComponent {
  bool Done = false;
  OrderedSet<BundleRef> Needed;
  std::vector<BundleRef> Remaining;  // with no worker yet, and not found loaded
  OrderedSet<BundleRef> InFlight;    // with a worker
  OrderedMap<BundleRef, Ref<platform::AssetBundle>> Loaded;
  std::string ToText() const;

  static void Begin(IEntity& request, const AssetEntry& asset, bool ownBundleFirst);
  static void End(IEntity& request);  // with its group and its priority
};

/// On a request that only brings the bundles of its asset into the cache.
struct PreloadRequestComponent : PlainComponent {};

/// Higher ones are served first.
struct LoadPriorityComponent : PlainComponent {
  int Priority = 0;
  FIELDS(PlainComponent, Priority)
};

/// How far a request's bundles are; for loading displays.
struct BundleProgressComponent : PlainComponent {
  OrderedMap<BundleRef, float> BundleProgress;
  std::int64_t TotalBytes = 0, LoadedBytes = 0;
  float Progress = 0;
};

// Sent to the request.
struct BundlesPendingEvent : EcsEvent {};  // in every frame until all are there
struct BundlesLoadedEvent : EcsEvent {};

}  // namespace game
