/*
 * Loads the bundles that requests need with a small pool of worker entities. Begin lists the
 * bundles of a request, CheckRequests goes through the open requests each frame, and AssignJobs
 * gives idle workers the bundles that NextBundle picks. When a job succeeds, RecordLoadedBundle
 * hands the opened bundle to the requests in the worker's group, and FinishJob then frees the
 * worker. Remaining, InFlight and Loaded show where each bundle of a request stands, while the
 * pending marks in LoadedBundles are shared by all requests.
 */
#include "content/assets/bundle_workers.h"

#include "content/assets/asset_request.h"
#include "content/assets/load_operation.h"
#include "content/bundles/bundle_cache.h"
#include "content/bundles/bundle_task.h"
#include "content/bundles/bundle_urls.h"
#include "content/bundles/loaded_bundles.h"
#include "platform/machine/system_info.h"

namespace game {
namespace {

constexpr std::int32_t largeBundle = 15'000'000;  // in bytes; for larger bundles, the download time is logged

}  // namespace

// The order of `needed` matters, because NextBundle holds back the last entry. For a bundle A that
// depends on B and C the order is B, C, A, or A, B, C with `ownBundleFirst`; the second Add of A
// then changes nothing.
void BundleLoadComponent::Begin(IEntity& request, const AssetEntry& asset, bool ownBundleFirst) {
  OrderedSet<BundleRef> needed;
  if (ownBundleFirst) needed.Add(*asset.Bundle);
  for (BundleEntry* dependency : asset.Bundle->Dependencies) {
    if (dependency) needed.Add(*dependency);  // null if the catalogue names a bundle that does not exist
  }
  needed.Add(*asset.Bundle);

  // Workers join this group when they take a job for the request, which is how their results and
  // progress find it.
  request.AddOwnGroup<BundleLoadGroupComponent>();
  request.RemoveComponentIfPresent<BundleProgressComponent>();  // left by an earlier request
  request.AddComponentOf<BundleLoadComponent>([&](BundleLoadComponent& load) {
    // The values are read before the set is moved away in the next step.
    load.Remaining = needed.Values();
    load.Needed = std::move(needed);
  });
  // Added last, because StartProgress reads the filled Remaining as soon as both components are
  // there.
  request.AddComponentOf<BundleProgressComponent>();
}

// Also used on requests whose load is already over or never began, so each part may be absent. The
// progress component stays.
void BundleLoadComponent::End(IEntity& request) {
  request.RemoveComponentIfPresent<BundleLoadComponent>();
  request.RemoveComponentIfPresent<BundleLoadGroupComponent>();
  request.RemoveComponentIfPresent<LoadPriorityComponent>();
}

std::string BundleLoadComponent::ToText() const {
  std::string flying, there;
  for (auto& bundle : InFlight) flying += " " + bundle->Name;
  for (auto& [bundle, opened] : Loaded) there += " " + bundle->Name;
  return FormatText("done: {0}, downloading:{1}, loaded:{2}", Done, flying, there);
}

BundleWorkerSystem::BundleWorkerSystem() {
  On<&BundleWorkerSystem::CreateWorkers>();
  On<&BundleWorkerSystem::AdjustWorkers>();
  OnLate<&BundleWorkerSystem::FinishJob>();  // late, because other handlers read the job and its group
  On<&BundleWorkerSystem::StartBundleLoad>();
  On<&BundleWorkerSystem::CheckRequests>();
  On<&BundleWorkerSystem::AssignJobs>();
  On<&BundleWorkerSystem::RecordLoadedBundle>();
  On<&BundleWorkerSystem::CancelUnneededJobs>();
  On<&BundleWorkerSystem::EndBundleLoad>();
}
INSTALL("CatalogueFetchStep.RegisterSystems", 3, BundleWorkerSystem);
REGISTER(BundleLoadGroupComponent);

// One less than the processors, within 1 to 4: 1 processor gives 1 worker, 4 give 3, and 16 give
// 4.
int BundleWorkerSystem::WorkersFor(int processors) { return std::max(1, std::min(processors - 1, 4)); }

void BundleWorkerSystem::CreateWorkers(ComponentAddedEvent&, CacheNode& content) {
  // The cache is asked once for each bundle here; later FinishJob keeps the flag up to date.
  for (auto& bundle : content.Catalog->Catalog->Bundles) bundle->IsCached = content.Cache->Cache->IsCached(*bundle);
  int count = WorkersFor(SystemInfo::ProcessorCount);
  content.Entity->AddComponentOf<WorkerCountComponent>(
      [&](WorkerCountComponent& workers) { workers.Target = workers.Initial = count; });
  for (int i = 0; i < count; ++i) CreateWorker();
}

void BundleWorkerSystem::CreateWorker() {
  IEntity& worker = CreateEntity("bundle worker");
  worker.AddComponentOf<BundleWorkerComponent>();
  worker.AddComponentOf<IdleWorkerComponent>();
}

void BundleWorkerSystem::AdjustWorkers(FrameEvent&, CountNode& content, All<NodeList<WorkerNode>> workers) {
  const int target = content.Count->Target;
  int count = static_cast<int>(workers.size());
  for (; count < target; ++count) CreateWorker();
  // Busy workers are passed over, so the count can stay above the target for some frames. With a
  // target of 2 and 3 of 4 workers busy, one is deleted now and another once it is idle. After
  // workers were created above, the loop ends at once.
  for (WorkerNode& worker : workers) {
    if (count <= target) break;
    if (!worker.Entity->HasComponentOf<IdleWorkerComponent>()) continue;
    DeleteEntity(*worker.Entity);
    --count;
  }
}

void BundleWorkerSystem::FinishJob(BundleJobSucceededEvent&, BusyNode& worker, All<CacheNode> content) {
  BundleEntry& bundle = **worker.Job->Bundle;
  // A bundle that was already cached needs no download, so no time is logged for it.
  if (!bundle.IsCached) {
    if (bundle.Size > largeBundle) {
      Logger->Info(FormatText("Download of {0}: {1} seconds for {2} bytes",
                              BundleUrls::Url(content->Cache->Cache->BaseUrl, bundle.FileName()),
                              Time::RealtimeSinceStartup() - worker.Job->StartTime, bundle.Size));
    }
    bundle.IsCached = true;
  }
  FreeWorker(*worker.Entity);
}

// The worker is marked idle last, when it no longer has a job or a group and can take the next
// bundle.
void BundleWorkerSystem::FreeWorker(IEntity& worker) {
  worker.RemoveComponentOf<BundleJobComponent>();
  worker.RemoveComponentIfPresent<BundleLoadGroupComponent>();
  worker.AddComponentOf<IdleWorkerComponent>();
}

void BundleWorkerSystem::StartBundleLoad(ComponentAddedEvent&, RequestNode& request, All<CatalogueNode> content) {
  // With false the asset's own bundle comes last, behind its dependencies.
  BundleLoadComponent::Begin(*request.Entity, content->Catalog->Catalog->Asset(request.Request->Reference->Name),
                             false);
}

void BundleWorkerSystem::EndBundleLoad(ComponentAddedEvent&, EndedNode& request) {
  BundleLoadComponent::End(*request.Entity);
}

void BundleWorkerSystem::CheckRequests(FrameEvent&, CatalogueNode&, All<NodeList<LoadNode>> requests) {
  std::vector<LoadNode*> sorted;
  for (LoadNode& request : requests) sorted.push_back(&request);
  // A higher number comes first, so that urgent requests are looked at before others.
  SafeSort(sorted, [](const LoadNode* a, const LoadNode* b) { return a->Priority->Priority > b->Priority->Priority; });
  for (LoadNode* request : sorted) {
    // An earlier handler may have ended the request.
    if (request->Entity->HasComponentOf<BundleLoadComponent>()) CheckRequest(*request);
  }
}

void BundleWorkerSystem::CheckRequest(LoadNode& request) {
  BundleLoadComponent& load = *request.Load;
  // Done is set once, so BundlesLoadedEvent is scheduled a single time for a load. Until then each
  // frame schedules BundlesPendingEvent, which lets AssignJobs try again.
  if (load.Done) return;
  // Both lists must be empty: a bundle leaves Remaining when a worker takes it, but leaves
  // InFlight only when its job has succeeded.
  load.Done = load.Remaining.empty() && load.InFlight.empty();
  if (load.Done) {
    ScheduleEventOfTypeOnNode<BundlesLoadedEvent>(request);
  } else {
    ScheduleEventOfTypeOnNode<BundlesPendingEvent>(request);
  }
}

void BundleWorkerSystem::AssignJobs(BundlesPendingEvent&, LoadNode& request, All<NodeList<IdleNode>> workers) {
  // One request can occupy several workers, one for each bundle. Without an idle worker NextBundle
  // is not called, so bundles that are already loaded are also collected later.
  for (IdleNode& worker : workers) {
    auto bundle = NextBundle(*request.Load);
    if (!bundle) break;
    AssignJob(*bundle, *worker.Entity, *request.Entity);
  }
}

// Picks the first bundle in order that is neither loaded nor pending, and moves the loaded ones it
// passes from Remaining to Loaded. Returns none if every bundle left is loaded or pending, or if
// only the held-back last one is free.
std::optional<BundleRef> BundleWorkerSystem::NextBundle(BundleLoadComponent& load) {
  std::vector<BundleRef>& remaining = load.Remaining;
  std::vector<BundleRef> found;
  std::optional<BundleRef> taken;
  for (const BundleRef& bundle : remaining) {
    if (LoadedBundles::IsLoaded(bundle)) {
      found.push_back(bundle);
    } else if (!LoadedBundles::IsPending(bundle)) {  // pending: the worker of another request loads the bundle
      bool isLast = &bundle == &remaining.back();    // the asset's own bundle is loaded after its dependencies
      // Suppose B, C, A remain, with B loaded and C pending. A is last of three and is not taken;
      // B moves to Loaded. Once C is loaded, the next call still counts two entries, so A waits
      // again while C moves. The call after that finds A alone with nothing in flight and takes
      // it.
      if (!isLast || (remaining.size() == 1 && load.InFlight.empty())) taken = bundle;
      break;
    }
  }
  // The lists are changed only after the loop, because erasing from `remaining` would invalidate
  // the iteration. `taken` and `found` hold copies, so they stay usable.
  if (taken) {
    std::erase(remaining, *taken);
    load.InFlight.Add(*taken);
  }
  for (const BundleRef& bundle : found) {
    std::erase(remaining, bundle);
    if (!load.Loaded.Contains(bundle)) load.Loaded.Add(bundle, LoadedBundles::GetAssetBundle(bundle));
  }
  return taken;
}

void BundleWorkerSystem::AssignJob(const BundleRef& bundle, IEntity& worker, IEntity& request) {
  // Marked before the worker gets its job, so that other requests pass over the bundle instead of
  // loading it a second time.
  LoadedBundles::MarkPending(bundle);
  worker.RemoveComponentOf<IdleWorkerComponent>();
  worker.AddComponentOf<BundleJobComponent>([&](BundleJobComponent& job) { job.Bundle = bundle; });
  // The group links the worker to the request. RecordLoadedBundle and the progress updates reach
  // the request through it.
  worker.JoinGroup<BundleLoadGroupComponent>(request);
}

void BundleWorkerSystem::RecordLoadedBundle(BundleJobSucceededEvent&, BusyNode& worker,
                                            Joined<BundleLoadGroupComponent, NodeList<MemberNode>> requests) {
  const BundleRef bundle = *worker.Job->Bundle;
  // A request that ended meanwhile has left the group and is not touched. Requests outside the
  // group that wait for the same bundle collect it through NextBundle.
  for (MemberNode& request : requests) {
    request.Load->InFlight.Remove(bundle);
    request.Load->Loaded[bundle] = worker.Job->Request->AssetBundle;
  }
}

void BundleWorkerSystem::CancelUnneededJobs(FrameEvent&, CacheNode& content, All<NodeList<BusyNode>> workers,
                                            All<NodeList<MemberNode>> requests) {
  for (BusyNode& worker : workers) {
    // Without a request the job has nothing to cancel yet, so it is looked at again in the next
    // frame.
    if (!worker.Job->Request) continue;
    const BundleRef bundle = *worker.Job->Bundle;
    if (IsStillNeeded(bundle, *worker.Entity, requests)) continue;
    if (!content.Cache->Cache->Cancel(*worker.Job->Request)) continue;  // too late: the bundle is being opened
    Logger->Info("Download cancelled, the bundle is no longer needed: " + bundle->FileName());
    // Without this, NextBundle would go on treating the bundle as pending, and a later request
    // would wait for a job that no longer exists.
    LoadedBundles::UnmarkPending(bundle);
    FreeWorker(*worker.Entity);
  }
}

bool BundleWorkerSystem::IsStillNeeded(const BundleRef& bundle, IEntity& worker, const NodeList<MemberNode>& requests) {
  // The request that the worker serves is asked first; if it still waits for the bundle, the
  // search through all requests is not needed.
  for (MemberNode& member : GroupNodesOfType<BundleLoadGroupComponent, MemberNode>(worker)) {
    if (member.Load->InFlight.Contains(bundle)) return true;
  }
  return std::any_of(requests.begin(), requests.end(), [&](MemberNode& request) {
    auto& remaining = request.Load->Remaining;
    // Remaining counts too: another request may have passed over the bundle because this worker
    // has it pending, and so depends on this job without being in its group.
    return request.Load->InFlight.Contains(bundle) ||
           std::find(remaining.begin(), remaining.end(), bundle) != remaining.end();
  });
}

}  // namespace game
