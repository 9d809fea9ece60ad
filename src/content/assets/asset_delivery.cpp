/*
 * Runs asset requests on behalf of other entities and reports how far their bundles are. A wish
 * creates a request entity of its own; its answer is copied to the owner in the class the owner
 * asked for, and the request is deleted. Progress starts with the byte sizes of all needed
 * bundles, follows the workers' jobs each frame, and goes out as LoadingProgressEvent.
 */
#include "content/assets/asset_delivery.h"

#include "content/assets/optional_asset.h"
#include "content/bundles/bundle_task.h"

namespace game {

AssetDeliverySystem::AssetDeliverySystem() {
  On<&AssetDeliverySystem::RequestForOwner>();
  OnLate<&AssetDeliverySystem::DeliverToOwner>();  // late, because `CacheLoadedAsset` needs the request
  On<&AssetDeliverySystem::StartProgress>();
  On<&AssetDeliverySystem::UpdateProgress>();
  On<&AssetDeliverySystem::CompleteProgress>();
}
INSTALL("CatalogueFetchStep.RegisterSystems", 8, AssetDeliverySystem);

void AssetDeliverySystem::RequestForOwner(OwnedAssetRequest& wish, Node& owner) {
  IEntity& request = CreateEntity("asset for " + owner.Entity->Name());
  // Set before the components are added, because adding the options can already lead to the answer
  // and to the deletion of the request.
  wish.RequestEntity = request.Share();
  request.AddComponentOf<AssetRequestComponent>(
      [&](AssetRequestComponent& component) { component.Reference = std::make_shared<AssetReference>(wish.Name); });
  request.AddComponentOf<AssetOwnerComponent>([&](AssetOwnerComponent& component) {
    component.ComponentType = wish.ComponentType;
    component.Owner = owner.Entity->Share();
  });
  // The options come last because they start the request. An asset from memory can be answered at
  // once, and DeliverToOwner matches only if the owner component is already there.
  request.AddComponentOf<AssetLoadOptions>([&](AssetLoadOptions& options) {
    options.Priority = wish.Priority;
    options.CachePolicy = wish.CachePolicy;
  });
}

void AssetDeliverySystem::DeliverToOwner(ComponentAddedEvent&, AnswerNode& request) {
  // Shared pointers keep both entities valid here, even if adding the answer runs handlers that
  // delete the request and its components.
  auto entity = request.Entity->Share(), owner = request.Owner->Owner;
  if (const ClassInfo* type = request.Owner->ComponentType; type && owner->IsAlive()) {
    // An owner that already has a component of this class keeps it, and the new answer is dropped.
    bool hasOne = owner->HasComponent(*type);
    Logger->Info(FormatText("Delivering {0} to {1}; already there: {2}", type, owner->ToText(), hasOne));
    if (type->Is(ClassOf<LoadedPrefabComponent>()) && !dynamic_cast<GameObject*>(request.Loaded->Asset.Pointer())) {
      Logger->Warn(FormatText("\"{0}\" is not a game object, which {1} needs", request.Loaded->Key, owner->Name()));
    } else if (!hasOne) {
      // The class is known only at run time, so the component is made from its ClassInfo. It is
      // filled before it is added, so that handlers on the owner find the key and the asset in it.
      std::shared_ptr<IComponent> made = owner->CreateNewComponent(*type);
      auto& answer = Cast<LoadedAssetComponent>(*made);
      answer.Key = request.Loaded->Key;
      answer.Asset = request.Loaded->Asset;
      owner->AddComponent(std::move(made));
    }
  }
  if (entity->IsAlive()) DeleteEntity(*entity);
}

void AssetDeliverySystem::StartProgress(ComponentAddedEvent&, BeginningNode& request) {
  BundleProgressComponent& progress = *request.Progress;
  progress.TotalBytes = 0;
  // Begin adds the progress component after the filled load component, so Remaining still lists
  // every needed bundle here.
  for (const BundleRef& bundle : request.Load->Remaining) {
    progress.TotalBytes += bundle->Size;
    progress.BundleProgress[bundle] = 0;
  }
}

void AssetDeliverySystem::UpdateProgress(FrameEvent&, WorkerNode& worker,
                                         Joined<BundleLoadGroupComponent, NodeList<ProgressNode>> requests) {
  if (!worker.Job->Request) return;
  const float now = worker.Job->Request->Progress;
  for (ProgressNode& request : requests) {
    BundleProgressComponent& progress = *request.Progress;
    float* known = progress.BundleProgress.Find(*worker.Job->Bundle);
    if (!known) {
      progress.Progress = 1;
      continue;
    }
    // The new share is stored even if the step is too small to report, so the next report includes
    // it.
    if (std::fabs(now - std::exchange(*known, now)) < 0.001f) continue;
    double loaded = 0, total = static_cast<double>(progress.TotalBytes);
    // Each bundle counts by its size: 300 bytes at 0.5 and 100 bytes at 1 give 250 of 400, a
    // progress of 0.625. A total of 0 bytes counts as complete.
    for (auto& [bundle, share] : progress.BundleProgress) loaded += bundle->Size * static_cast<double>(share);
    SetProgress(request, total > 0 ? Mathf::Clamp01(static_cast<float>(loaded / total)) : 1);
  }
}

// Bundles that were loaded before get no worker for this request, so their share stays 0 and the
// sum can end below 1. This closes the gap.
void AssetDeliverySystem::CompleteProgress(BundlesLoadedEvent&, ProgressNode& request) { SetProgress(request, 1); }

void AssetDeliverySystem::SetProgress(ProgressNode& request, float share) {
  BundleProgressComponent& progress = *request.Progress;
  progress.Progress = share;
  progress.LoadedBytes = static_cast<std::int64_t>(Mathf::Round(static_cast<double>(progress.TotalBytes) * share));
  LoadingProgressEvent news;
  news.Reference = request.Request->Reference;
  news.LoadedBytes = progress.LoadedBytes;
  news.Progress = share;
  ScheduleEventOnNode(news, request);
}

}  // namespace game
