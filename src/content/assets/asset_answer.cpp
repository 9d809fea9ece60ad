/*
 * Gives a request its asset: the reference hears of it first, then the entity gets the component
 * that requesters wait for. It also finds the opened bundle from which an asset must be read.
 */
#include "content/assets/asset_answer.h"

#include "content/assets/asset_memory_cache.h"
#include "content/assets/asset_request.h"
#include "content/bundles/bundle_jobs.h"
#include "platform/core/assets.h"

namespace game {

void AssetAnswer::Give(IEntity& request, const std::string& key, const Ref<Object>& asset) {
  request.AddComponentOf<LoadedAssetComponent>([&](LoadedAssetComponent& loaded) {
    loaded.Key = key;
    loaded.Asset = asset;
  });
}

bool AssetAnswer::GiveFromMemory(IEntity& request, const AssetEntry& asset, AssetMemoryCache& memory) {
  if (!memory.Contains(asset.Name)) return false;
  Ref<Object> object = memory.Get(asset.Name);
  const std::string key = asset.Path;
  // SetLoaded calls the reference's listener, which may delete the request, so the entity is
  // checked again before the component is added. The result is true either way, and the caller
  // then starts no bundle load.
  request.GetComponentOf<AssetRequestComponent>().Reference->SetLoaded(object);
  if (request.IsAlive()) Give(request, key, object);
  return true;
}

Ref<AssetBundle> AssetAnswer::BundleOf(const AssetEntry& asset, const BundleLoadComponent& load) {
  auto* bundle = load.Loaded.Find(*asset.Bundle);
  if (!bundle) {
    throw InvalidOperationError(FormatText("the bundle {0}, which has {1}, is not loaded: {2}",
                                           asset.Bundle->FileName(), asset.ToText(), load.ToText()));
  }
  return *bundle;
}

}  // namespace game
