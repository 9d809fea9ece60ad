#include "content/assets/asset_load.h"

#include "content/assets/asset_memory_cache.h"
#include "content/assets/asset_request.h"
#include "content/bundles/bundle_jobs.h"
#include "platform/core/assets.h"

namespace game {
namespace {

void AddPriority(IEntity& request, int priority) {
  request.AddComponentOf<LoadPriorityComponent>(
      [&](LoadPriorityComponent& component) { component.Priority = priority; });
}

void Answer(IEntity& request, const std::string& key, const Ref<Object>& asset) {
  request.AddComponentOf<LoadedAssetComponent>([&](LoadedAssetComponent& loaded) {
    loaded.Key = key;
    loaded.Asset = asset;
  });
}

}  // namespace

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

bool AsyncAssetLoadSystem::AnswerFromMemory(IEntity& request, const AssetEntry& asset, AssetMemoryCache& memory) {
  if (!memory.Contains(asset.Name)) return false;
  Ref<Object> object = memory.Get(asset.Name);
  const std::string key = asset.Path;
  request.GetComponentOf<AssetRequestComponent>().Reference->SetLoaded(object);
  if (request.IsAlive()) Answer(request, key, object);
  return true;
}

Ref<AssetBundle> AsyncAssetLoadSystem::BundleFor(const AssetEntry& asset, const BundleLoadComponent& load) {
  auto* bundle = load.Loaded.Find(*asset.Bundle);
  if (!bundle) {
    throw InvalidOperationError(FormatText("the bundle {0}, which has {1}, is not loaded: {2}",
                                           asset.Bundle->FileName(), asset.ToText(), load.ToText()));
  }
  return *bundle;
}

void AsyncAssetLoadSystem::RequestAsset(ComponentAddedEvent&, RequestNode& request, All<CatalogueNode> content) {
  const AssetEntry& asset = content->Catalog->Catalog->Asset(request.Request->Reference->Name);
  if (!AnswerFromMemory(*request.Entity, asset, *content->Memory)) {
    AddPriority(*request.Entity, request.Options->Priority);  // starts the download of the asset's bundles
  }
}

void AsyncAssetLoadSystem::StartAssetLoad(BundlesLoadedEvent&, ReadyNode& request, All<CatalogueNode> content) {
  const AssetEntry& asset = content->Catalog->Catalog->Asset(request.Request->Reference->Name);
  auto operation = std::make_shared<AssetLoadOperation>(BundleFor(asset, *request.Load), asset.Path, asset.Type());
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
  auto operation = request.Loading->Operation;
  IEntity& entity = *request.Entity;
  Ref<Object> asset = operation->Result();
  entity.RemoveComponentOf<AssetLoadingComponent>();
  request.Request->Reference->SetLoaded(asset);
  if (entity.IsAlive()) Answer(entity, operation->Key(), asset);  // the listener may have deleted the entity
}

void AsyncAssetLoadSystem::RemoveLoading(ComponentRemovedEvent&, AskedNode& request) {
  request.Entity->RemoveComponentIfPresent<AssetLoadingComponent>();
}
void AsyncAssetLoadSystem::RemoveBundleLoad(ComponentRemovedEvent&, AskedNode& request) {
  BundleLoadComponent::End(*request.Entity);
}
void AsyncAssetLoadSystem::RemoveProgress(ComponentRemovedEvent&, AskedNode& request) {
  request.Entity->RemoveComponentIfPresent<BundleProgressComponent>();
}

void AsyncAssetLoadSystem::RemoveAnswer(ComponentRemovedEvent&, AskedNode& request) {
  request.Entity->RemoveComponentIfPresent<LoadedAssetComponent>();
}

AssetLoadSystem::AssetLoadSystem() {
  On<&AssetLoadSystem::RequestAsset>();
  On<&AssetLoadSystem::LoadAssetNow>();
}
INSTALL("CatalogueFetchStep.RegisterSystems", 5, AssetLoadSystem);

void AssetLoadSystem::RequestAsset(ComponentAddedEvent&, RequestNode& request, All<CatalogueNode> content) {
  const AssetEntry& asset = content->Catalog->Catalog->Asset(request.Request->Reference->Name);
  if (AsyncAssetLoadSystem::AnswerFromMemory(*request.Entity, asset, *content->Memory)) return;
  BundleLoadComponent::Begin(*request.Entity, asset, true);
  AddPriority(*request.Entity, request.Options->Priority);
}

void AssetLoadSystem::LoadAssetNow(BundlesLoadedEvent&, ReadyNode& request, All<CatalogueNode> content) {
  const AssetEntry& asset = content->Catalog->Catalog->Asset(request.Request->Reference->Name);
  Ref<AssetBundle> bundle = AsyncAssetLoadSystem::BundleFor(asset, *request.Load);
  Logger->Info(FormatText("Loading {0} as {1} immediately", asset.Path, &asset.Type()));
  Ref<Object> loaded =
      bundle->IsStreamedSceneAssetBundle() ? Ref<Object>() : bundle->LoadAsset(asset.Path, asset.Type());
  IEntity& entity = *request.Entity;
  auto reference = request.Request->Reference;
  Answer(entity, asset.Path, loaded);
  reference->SetLoaded(loaded);
  if (entity.IsAlive()) BundleLoadComponent::End(entity);
}

}  // namespace game
