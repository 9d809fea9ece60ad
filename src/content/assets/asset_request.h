#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "framework/injected.h"
#include "net/protocol/shared_marker.h"

namespace game {

class IConfigProvider;
class IEngineService;

/// An asset of the catalogue by its name. Equal when the names are.
class AssetReference : public Described, public SharedMarker {
 public:
  std::string Name;
  FIELDS(Described, Name)

  Ref<Object> DirectAsset;  // used instead of loading
  Ref<Object> LoadedAsset;
  std::function<void(const Ref<Object>&)> OnLoaded;

  AssetReference() = default;
  explicit AssetReference(std::string name) : Name(std::move(name)) {}

  bool IsValid() const { return !Name.empty(); }
  void SetName(std::string_view name);  // another one forgets the asset
  Ref<Object> Asset() const { return DirectAsset ? DirectAsset : LoadedAsset; }
  void SetLoaded(const Ref<Object>& asset);
  /// Asks for the asset with an entity of its own, which the result names.
  static IEntity& Load(const std::shared_ptr<AssetReference>& reference, int priority = 0);
  std::string ToText() const { return "asset \"" + Name + "\""; }
  friend bool operator==(const AssetReference& a, const AssetReference& b) { return a.Name == b.Name; }

  static inline Injected<IEngineService> EngineService;
};

/// Asks for an asset. The answer is a LoadedAssetComponent on the same entity.
struct AssetRequestComponent : PlainComponent, SharedMarker {
  std::shared_ptr<AssetReference> Reference;
  FIELDS(PlainComponent, Reference)

  static inline Injected<IConfigProvider> ConfigProvider;
};

/// The request that a document of the configuration describes below its key "asset". ArgumentError when there is none.
std::shared_ptr<AssetRequestComponent> ConfigAssetRequest(std::string_view path);

/// The request starts when this arrives, so it is added after AssetRequestComponent.
struct AssetLoadOptions : PlainComponent {
  int Priority = 0;
  int CachePolicy = 1;  // 1 keeps the asset while it is used, 2 for good, others not at all
  FIELDS(PlainComponent, Priority, CachePolicy)
};

/// On a request before its options: the asset is loaded within one frame, however long that takes.
struct LoadNowComponent : PlainComponent {};

struct LoadedAssetComponent : PlainComponent {
  std::string Key;  // the asset's path
  Ref<Object> Asset;
  FIELDS(PlainComponent, Key, Asset)
};

/// Sent to a request when more of its bundles has arrived.
struct LoadingProgressEvent : EcsEvent {
  std::shared_ptr<AssetReference> Reference;
  std::int64_t LoadedBytes = 0;
  float Progress = 0;  // 0 to 1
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

/// On the request made for an owner.
struct AssetOwnerComponent : PlainComponent {
  const ClassInfo* ComponentType = nullptr;
  std::shared_ptr<IEntity> Owner;
};

}  // namespace game
