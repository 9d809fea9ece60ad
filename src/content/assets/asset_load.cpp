/*
 * Takes a request from its options to its answer over several frames. An asset in memory is
 * answered at once; otherwise a LoadPriorityComponent starts the bundle load, and
 * BundlesLoadedEvent leads to an operation that reads the asset from its bundle. The operation is
 * polled each frame, and its result goes to the reference and then to the entity. Removing the
 * request component takes away whatever these steps have left on the entity.
 */
#include "content/assets/asset_load.h"

#include "content/assets/asset_answer.h"
#include "content/assets/asset_memory_cache.h"
#include "content/assets/asset_request.h"
#include "content/bundles/bundle_jobs.h"
#include "platform/core/assets.h"

namespace game {

AsyncAssetLoadSystem::AsyncAssetLoadSystem() {
  On<&AsyncAssetLoadSystem::RequestAsset>();
  On<&AsyncAssetLoadSystem::StartAssetLoad>();
  On<&AsyncAssetLoadSystem::StartOperation>();
  On<&AsyncAssetLoadSystem::CompleteAssetLoad>();
  On<&AsyncAssetLoadSystem::RemoveLoading>();
  On<&AsyncAssetLoadSystem::RemoveBundleLoad>();
  On<&AsyncAssetLoadSystem::RemoveProgress>();
  On<&AsyncAssetLoadSystem::RemoveAnswer>();
}
INSTALL("CatalogueFetchStep.RegisterSystems", 2, AsyncAssetLoadSystem);

void AsyncAssetLoadSystem::RequestAsset(ComponentAddedEvent&, RequestNode& request, All<CatalogueNode> content) {
  const AssetEntry& asset = content->Catalog->Catalog->Asset(request.Request->Reference->Name);
  // After an answer from memory no priority component is added, so no bundle is loaded for the
  // request.
  if (!AssetAnswer::GiveFromMemory(*request.Entity, asset, *content->Memory)) {
    request.Entity->AddComponentOf<LoadPriorityComponent>(  // starts the download of the asset's bundles
        [&](auto& own) { own.Priority = request.Options->Priority; });
  }
}

void AsyncAssetLoadSystem::StartAssetLoad(BundlesLoadedEvent&, ReadyNode& request, All<CatalogueNode> content) {
  const AssetEntry& asset = content->Catalog->Catalog->Asset(request.Request->Reference->Name);
  // BundleOf throws if the asset's own bundle is not among the loaded ones, so this must wait for
  // BundlesLoadedEvent.
  auto operation =
      std::make_shared<AssetLoadOperation>(AssetAnswer::BundleOf(asset, *request.Load), asset.Path, asset.Type());
  // Adding the component brings StartOperation into play, which decides whether the operation
  // really starts.
  request.Entity->AddComponentOf<AssetLoadingComponent>(
      [&](AssetLoadingComponent& loading) { loading.Operation = std::move(operation); });
}

void AsyncAssetLoadSystem::StartOperation(ComponentAddedEvent&, LoadingNode& request,
                                          Self<Optional<PreloadNode>> preload) {
  if (preload) return;  // a preload request needs only the bundles, not the asset
  if (!request.Loading->Operation->IsStarted()) request.Loading->Operation->Start();
}

void AsyncAssetLoadSystem::CompleteAssetLoad(FrameEvent&, LoadingNode& request) {
  if (!request.Loading->Operation->IsDone()) return;
  // This copy keeps the operation alive, because its key is still needed after the component that
  // holds it is removed.
  auto operation = request.Loading->Operation;
  IEntity& entity = *request.Entity;
  Ref<Object> asset = operation->Result();
  // Removed before the listener runs, so that the request no longer counts as loading and is not
  // completed again in the next frame.
  entity.RemoveComponentOf<AssetLoadingComponent>();
  request.Request->Reference->SetLoaded(asset);
  if (entity.IsAlive()) AssetAnswer::Give(entity, operation->Key(), asset);  // the listener may have deleted the entity
}

// The request component can go at any stage, so this and the next three handlers remove only what
// is present.
void AsyncAssetLoadSystem::RemoveLoading(ComponentRemovedEvent&, AskedNode& request) {
  request.Entity->RemoveComponentIfPresent<AssetLoadingComponent>();
}
void AsyncAssetLoadSystem::RemoveBundleLoad(ComponentRemovedEvent&, AskedNode& request) {
  BundleLoadComponent::End(*request.Entity);
}
// BundleLoadComponent::End leaves the progress component in place, so it is removed separately.
void AsyncAssetLoadSystem::RemoveProgress(ComponentRemovedEvent&, AskedNode& request) {
  request.Entity->RemoveComponentIfPresent<BundleProgressComponent>();
}

void AsyncAssetLoadSystem::RemoveAnswer(ComponentRemovedEvent&, AskedNode& request) {
  request.Entity->RemoveComponentIfPresent<LoadedAssetComponent>();
}

}  // namespace game
