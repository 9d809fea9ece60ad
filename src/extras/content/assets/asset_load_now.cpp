/*
 * Answers urgent asset requests in two stages. RequestAsset answers from the memory cache if it
 * can; otherwise it starts loading the bundles the asset needs. When these are loaded,
 * LoadAssetNow takes the asset out of its bundle with a blocking call, answers the request entity
 * and updates the shared reference. Both stages find the catalogue entry by the name in the
 * request's reference.
 */
#include "content/assets/asset_answer.h"
#include "content/assets/asset_memory_cache.h"
#include "content/assets/asset_request.h"
#include "content/bundles/bundle_jobs.h"
#include "framework/system.h"
#include "platform/core/assets.h"

namespace game {
namespace {

/// Loads assets that are needed immediately, within one frame.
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

  AssetLoadSystem() {
    On<&AssetLoadSystem::RequestAsset>();
    On<&AssetLoadSystem::LoadAssetNow>();
  }

  void RequestAsset(ComponentAddedEvent&, RequestNode& request, All<CatalogueNode> content) {
    const AssetEntry& asset = content->Catalog->Catalog->Asset(request.Request->Reference->Name);
    // On a cache hit no bundle load begins, so LoadAssetNow has nothing to do for this request.
    if (AssetAnswer::GiveFromMemory(*request.Entity, asset, *content->Memory)) return;
    BundleLoadComponent::Begin(*request.Entity, asset, true);
    request.Entity->AddComponentOf<LoadPriorityComponent>([&](auto& own) { own.Priority = request.Options->Priority; });
  }

  void LoadAssetNow(BundlesLoadedEvent&, ReadyNode& request, All<CatalogueNode> content) {
    const AssetEntry& asset = content->Catalog->Catalog->Asset(request.Request->Reference->Name);
    Ref<AssetBundle> bundle = AssetAnswer::BundleOf(asset, *request.Load);
    Logger->Info(FormatText("Loading {0} as {1} immediately", asset.Path, &asset.Type()));
    // A bundle of streamed scenes has no assets to load, so the answer for it is a null object.
    Ref<Object> loaded =
        bundle->IsStreamedSceneAssetBundle() ? Ref<Object>() : bundle->LoadAsset(asset.Path, asset.Type());
    IEntity& entity = *request.Entity;
    // Copied before the answer is given, since the entity may no longer be alive afterwards and
    // the reference is still needed.
    auto reference = request.Request->Reference;
    AssetAnswer::Give(entity, asset.Path, loaded);
    reference->SetLoaded(loaded);
    if (entity.IsAlive()) BundleLoadComponent::End(entity);
  }
};

}  // namespace

INSTALL("CatalogueFetchStep.RegisterSystems", 5, AssetLoadSystem);

}  // namespace game
