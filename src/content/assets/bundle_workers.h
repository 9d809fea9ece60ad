/*
 * Shares out bundle jobs among worker entities through event handlers, which are called for
 * entities whose components match their node types. StartBundleLoad takes a new request,
 * AssignJobs pairs a request that has a BundleLoadComponent with the idle workers, and
 * EndBundleLoad takes it once an AssetLoadingComponent has joined that component. Workers count as
 * idle or busy by their components in the same way. The state therefore lives on the entities, and
 * the class declares no fields of its own.
 */
#pragma once

#include "content/bundles/bundle_jobs.h"
#include "framework/system.h"

namespace game {

struct AssetEntry;
struct AssetLoadingComponent;
struct AssetRequestComponent;
struct BundleCacheComponent;
struct LoadNowComponent;

/// Creates the workers, and assigns the requested bundles to them by priority.
class BundleWorkerSystem : public EntityLookup {
 public:
  struct CatalogueNode : Node {
    Has<CatalogComponent> Catalog;
  };
  // Needs both components on the content entity. The cache component arrives when the cache is
  // ready, so CreateWorkers does not run on a catalogue alone.
  struct CacheNode : Node {
    Has<CatalogComponent> Catalog;
    Has<BundleCacheComponent> Cache;
  };
  struct CountNode : Node {
    Has<WorkerCountComponent> Count;
  };
  struct WorkerNode : Node {
    Has<BundleWorkerComponent> Worker;
  };
  struct IdleNode : Node {
    Has<BundleWorkerComponent> Worker;
    Has<IdleWorkerComponent> Idle;
  };
  struct BusyNode : Node {
    Has<BundleWorkerComponent> Worker;
    Has<BundleJobComponent> Job;
  };
  // Lacks keeps out requests marked with LoadNowComponent, so StartBundleLoad is not called for
  // them.
  struct RequestNode : Node {
    Has<AssetRequestComponent> Request;
    Has<LoadPriorityComponent> Priority;
    Lacks<LoadNowComponent> Later;
  };
  struct LoadNode : Node {
    Has<BundleLoadComponent> Load;
    Has<LoadPriorityComponent> Priority;
  };
  struct MemberNode : Node {
    Has<BundleLoadComponent> Load;
  };
  struct EndedNode : Node {
    Has<BundleLoadComponent> Load;
    Has<AssetLoadingComponent> Loading;
  };

  BundleWorkerSystem();

  void CreateWorkers(ComponentAddedEvent& event, CacheNode& content);
  void AdjustWorkers(FrameEvent& event, CountNode& content, All<NodeList<WorkerNode>> workers);
  void FinishJob(BundleJobSucceededEvent& event, BusyNode& worker, All<CacheNode> content);

  void StartBundleLoad(ComponentAddedEvent& event, RequestNode& request, All<CatalogueNode> content);
  void CheckRequests(FrameEvent& event, CatalogueNode& content, All<NodeList<LoadNode>> requests);
  void AssignJobs(BundlesPendingEvent& event, LoadNode& request, All<NodeList<IdleNode>> workers);
  void RecordLoadedBundle(BundleJobSucceededEvent& event, BusyNode& worker,
                          Joined<BundleLoadGroupComponent, NodeList<MemberNode>> requests);
  void CancelUnneededJobs(FrameEvent& event, CacheNode& content, All<NodeList<BusyNode>> workers,
                          All<NodeList<MemberNode>> requests);
  void EndBundleLoad(ComponentAddedEvent& event, EndedNode& request);

  static int WorkersFor(int processors);

 private:
  void CreateWorker();
  void CheckRequest(LoadNode& request);
  void AssignJob(const BundleRef& bundle, IEntity& worker, IEntity& request);
  static std::optional<BundleRef> NextBundle(BundleLoadComponent& load);
  static bool IsStillNeeded(const BundleRef& bundle, IEntity& worker, const NodeList<MemberNode>& requests);
  static void FreeWorker(IEntity& worker);
};

}  // namespace game
