#pragma once

#include "framework/system.h"

namespace game {

struct BundleBaseUrlComponent;
struct BundleCacheComponent;
struct BundleJobComponent;
struct BundleRequest;
struct CatalogComponent;

/// Creates the bundle cache when the catalogue is loaded, runs the jobs of the workers, and reports their results.
class BundleFetchSystem : public EntityLookup {
 public:
  struct CatalogueNode : Node {
    Has<CatalogComponent> Catalog;
    Has<BundleBaseUrlComponent> BaseUrl;
  };
  struct CacheNode : Node {
    Has<BundleCacheComponent> Cache;
  };
  struct WorkerNode : Node {
    Has<BundleJobComponent> Job;
  };

  BundleFetchSystem();
  void CreateCache(ComponentAddedEvent& event, CatalogueNode& content);
  void StartJob(ComponentAddedEvent& event, WorkerNode& worker, All<CacheNode> content);
  void PollJobs(FrameEvent& event, CacheNode& content, All<NodeList<WorkerNode>> workers);

 private:
  void ReportFailure(WorkerNode& worker, const BundleRequest& request);
};

}  // namespace game
