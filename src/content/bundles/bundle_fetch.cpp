/*
 * Connects the bundle cache to the entities of the game. Adding the catalogue and the base address
 * to an entity creates the cache, adding a job to a worker queues the job's bundle, and a poll in
 * each frame drives the cache and turns finished requests into events on the worker. The request
 * object links these steps: StartJob stores it in the job, and PollJobs reads the outcome from it.
 */
#include "content/bundles/bundle_fetch.h"

#include "content/bundles/bundle_cache.h"
#include "content/bundles/bundle_jobs.h"
#include "content/bundles/bundle_task.h"

namespace game {

BundleFetchSystem::BundleFetchSystem() {
  On<&BundleFetchSystem::CreateCache>();
  On<&BundleFetchSystem::StartJob>();
  On<&BundleFetchSystem::PollJobs>();
}
INSTALL("CatalogueFetchStep.RegisterSystems", 9, BundleFetchSystem);

void BundleFetchSystem::CreateCache(ComponentAddedEvent&, CatalogueNode& content) {
  auto cache = std::make_shared<BundleCache>(content.Catalog->Catalog, content.BaseUrl->Url);
  bool hasRoom = false;
  try {
    // Stale files go first, so that the space they free counts in the check that follows.
    cache->DeleteStaleFiles();
    hasRoom = DiskSpaceReservation(*cache);
  } catch (const std::exception& failure) {
    Logger->Error(std::string("Cannot create the bundle cache: ") + failure.what(), std::current_exception());
    return ScheduleEventOfTypeOnNode<BundleCacheErrorEvent>(content);
  }
  if (!hasRoom) {
    Logger->Error("Cannot create the bundle cache: the disk is full");
    return ScheduleEventOfTypeOnNode<BundleCacheFullEvent>(content);
  }
  // StartJob and PollJobs need this component, so after a failure above they find no cache to work
  // with.
  content.Entity->AddComponentOf<BundleCacheComponent>(
      [&](BundleCacheComponent& component) { component.Cache = std::move(cache); });
}

void BundleFetchSystem::StartJob(ComponentAddedEvent&, WorkerNode& worker, All<CacheNode> content) {
  BundleJobComponent& job = *worker.Job;
  job.Request = content->Cache->Cache->Enqueue(*job.Bundle);
  job.StartTime = Time::RealtimeSinceStartup();
  Logger->Info("Bundle task started: " + (*job.Bundle)->FileName());
}

void BundleFetchSystem::PollJobs(FrameEvent&, CacheNode& content, All<NodeList<WorkerNode>> workers) {
  content.Cache->Cache->Update();
  for (WorkerNode& worker : workers) {
    if (!worker.Entity->HasComponentOf<BundleJobComponent>()) continue;
    BundleJobComponent& job = *worker.Job;
    // IsReported keeps a failed job that is still on its worker from being reported again in the
    // next frame.
    if (!job.Request || !job.Request->IsDone || job.IsReported) continue;
    Logger->Info("Bundle task finished: " + (*job.Bundle)->FileName());
    if (job.Request->Error.empty()) {
      ScheduleEventOfTypeOnNode<BundleJobSucceededEvent>(worker);
    } else {
      job.IsReported = true;
      ReportFailure(worker, *job.Request);
    }
  }
}

void BundleFetchSystem::ReportFailure(WorkerNode& worker, const BundleRequest& request) {
  // A progress of 0.4 counts as interrupted; exactly 0 or 1 gives the plain failure event.
  bool isInterrupted = request.Progress > 0 && request.Progress < 1;
  Logger->Error("Cannot load a bundle: " + request.Error);
  if (isInterrupted) {
    ScheduleEventOfTypeOnNode<BundleFetchInterruptedEvent>(worker);
  } else {
    ScheduleEventOfTypeOnNode<BundleFetchFailedEvent>(worker);
  }
}

}  // namespace game
