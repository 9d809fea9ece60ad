#pragma once

#include "framework/component.h"
#include "framework/event.h"

namespace game {

/// An asset of the catalogue by its name.
struct AssetReference : Described {
  std::string Name;
  Ref<Object> DirectAsset;  // used instead of loading
  FIELDS(Described, Name, DirectAsset)

  Ref<Object> LoadedAsset;
};

/// Asks for an asset. The answer is a LoadedAssetComponent on the same entity.
struct AssetRequestComponent : PlainComponent {
  std::shared_ptr<AssetReference> Reference;
  FIELDS(PlainComponent, Reference)
};

/// The request starts when this arrives, so it is added after AssetRequestComponent.
struct AssetLoadOptions : PlainComponent {
  int Priority = 0;
  int CachePolicy = 1;  // 1 keeps the asset while it is used, 2 for good, others not at all
  FIELDS(PlainComponent, Priority, CachePolicy)
};

struct LoadedAssetComponent : PlainComponent {
  std::string Key;  // the asset's path
  Ref<Object> Asset;
  FIELDS(PlainComponent, Key, Asset)
};

/// Sent to an entity that needs an asset: the answer arrives on it as this component, a kind of LoadedAssetComponent.
struct OwnedAssetRequest : EcsEvent {
  std::string Name;
  const ClassInfo* ComponentType = nullptr;
  int Priority = 0;
  int CachePolicy = 1;
  FIELDS(EcsEvent, Name, ComponentType, Priority, CachePolicy)

  std::shared_ptr<IEntity> RequestEntity;  // made for it
};

}  // namespace game
