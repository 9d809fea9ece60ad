/*
 * Requests bundles that are not in the cache, with one entity for each request. `PreloadBundles`
 * marks the entity of the catalogue and creates the requests, `EndPreload` removes the mark when
 * none is left, and the start of a battle deletes the rest.
 */
#include "app/start/bundle_preload.h"

#include "content/assets/asset_request.h"
#include "content/bundles/bundle_cache.h"
#include "model/battle/battle.h"
#include "net/downloads/bundle_cache_settings.h"

namespace game {

BundlePreloadSystem::BundlePreloadSystem() {
  On<&BundlePreloadSystem::PreloadBundles>();
  On<&BundlePreloadSystem::EndPreload>();
  On<&BundlePreloadSystem::DeletePreloadRequests>();
}
INSTALL("CatalogueFetchStep.RegisterSystems", 7, BundlePreloadSystem);

void BundlePreloadSystem::PreloadBundles(ComponentAddedEvent&, CacheNode& content) {
  if (!BundleCacheSettings::PreloadEnabled()) return;
  content.Entity->AddComponentOf<PreloadingComponent>();
  const BundleCatalog& catalog = *content.Catalog->Catalog;
  auto isMissing = [&](std::string_view name) {
    BundleEntry* bundle = catalog.BundleOf(name);  // null if there is nothing to download
    return bundle && !content.Cache->Cache->IsCached(*bundle);
  };

  std::vector<std::string> paths;
  if (ConfigProvider->HasConfig(ConfigPath)) {
    paths = ConfigProvider->GetConfig(ConfigPath)->GetListOf<std::string>(ConfigKey);
  }
  OrderedSet<std::string> handled;
  // Three paths get 103, 102 and 101. A cached asset uses up its number too. The configured assets
  // thus stay above 100, and those from the catalogue get 0.
  int priority = static_cast<int>(paths.size()) + 100;
  for (const std::string& path : paths) {
    auto request = ConfigAssetRequest(path);
    // Copied, because the request is moved away below.
    const std::string name = request->Reference->Name;
    // Also keeps the catalogue's list from requesting the asset a second time.
    handled.Add(name);
    if (isMissing(name)) CreateRequest(std::move(request), priority);
    --priority;
  }
  for (const std::string& name : catalog.PreloadAssets.value_or(std::vector<std::string>())) {
    if (handled.Contains(name) || !isMissing(name)) continue;
    auto request = std::make_shared<AssetRequestComponent>();
    request->Reference = std::make_shared<AssetReference>(name);
    CreateRequest(std::move(request), 0);
  }
}

void BundlePreloadSystem::CreateRequest(std::shared_ptr<AssetRequestComponent> request, int priority) {
  IEntity& entity = CreateEntity("preload");
  entity.AddComponent(std::move(request));
  entity.AddComponentOf<PreloadRequestComponent>();
  entity.AddComponentOf<LoadPriorityComponent>(
      [&](LoadPriorityComponent& component) { component.Priority = priority; });
}

void BundlePreloadSystem::EndPreload(FrameEvent&, PreloadingNode& content, All<NodeList<PreloadNode>> requests) {
  // If nothing was missing, the mark disappears with the next frame event.
  if (requests.empty()) content.Entity->RemoveComponentOf<PreloadingComponent>();
}

void BundlePreloadSystem::DeletePreloadRequests(ComponentAddedEvent&, BattleNode&,
                                                All<NodeList<PreloadNode>> requests) {
  // Leaves the mark alone, because `EndPreload` removes it once the requests are gone.
  for (PreloadNode& request : requests) DeleteEntity(*request.Entity);
}

}  // namespace game
