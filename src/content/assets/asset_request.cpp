/*
 * Registers the request types and implements the reference that callers share with a request. Load
 * builds a request entity around the reference, and SetLoaded later stores the asset there and
 * tells the listener.
 */
#include "content/assets/asset_request.h"

#include "framework/engine/engine.h"
#include "framework/needs/config.h"

namespace game {

REGISTER(AssetReference);
REGISTER(AssetRequestComponent);
REGISTER(AssetLoadOptions);
REGISTER(LoadedAssetComponent);

void AssetReference::SetName(std::string_view name) {
  if (name == Name) return;
  Name = name;
  LoadedAsset = nullptr;
  // Asset() prefers DirectAsset, so without this the reference would still return the asset of the
  // old name.
  DirectAsset = nullptr;
}

void AssetReference::SetLoaded(const Ref<Object>& asset) {
  LoadedAsset = asset;
  if (auto listener = OnLoaded) listener(asset);  // a copy, because the listener can set another listener
}

IEntity& AssetReference::Load(const std::shared_ptr<AssetReference>& reference, int priority) {
  IEntity& request = EngineService->GetEngine().CreateEntity("asset " + reference->Name);
  // The request shares the caller's reference, so the loaded asset reaches the caller through it,
  // without a search for the component.
  request.AddComponentOf<AssetRequestComponent>(
      [&](AssetRequestComponent& component) { component.Reference = reference; });
  request.AddComponentOf<AssetLoadOptions>([&](AssetLoadOptions& options) {
    options.Priority = priority;
    // With 0 the memory cache does not store the asset for this request; the reference itself
    // holds it.
    options.CachePolicy = 0;
  });
  return request;
}

std::shared_ptr<AssetRequestComponent> ConfigAssetRequest(std::string_view path) {
  auto& provider = *AssetRequestComponent::ConfigProvider;
  if (!provider.HasConfig(path)) throw ArgumentError(FormatText("the configuration has no asset at \"{0}\"", path));
  return provider.GetConfig(path)->Get("asset")->GetObjectOf<AssetRequestComponent>();
}

}  // namespace game
