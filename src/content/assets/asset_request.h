#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "framework/injected.h"
#include "net/protocol/shared_marker.h"

namespace game {

class IConfigProvider;
class IEngineService;

/// Refers to an asset of the catalogue by name.
class AssetReference : public Described, public SharedMarker {
 public:
  std::string Name;
  FIELDS(Described, Name)

  Ref<Object> DirectAsset;  // if set, this asset is used and nothing is loaded
  Ref<Object> LoadedAsset;
  std::function<void(const Ref<Object>&)> OnLoaded;

  AssetReference() = default;
  explicit AssetReference(std::string name) : Name(std::move(name)) {}

  bool IsValid() const { return !Name.empty(); }
  void SetName(std::string_view name);  // a new name also clears the loaded asset
  Ref<Object> Asset() const { return DirectAsset ? DirectAsset : LoadedAsset; }
  void SetLoaded(const Ref<Object>& asset);
  /// Creates an entity that requests the asset, and returns this entity.
  static IEntity& Load(const std::shared_ptr<AssetReference>& reference, int priority = 0);
  std::string ToText() const { return "asset \"" + Name + "\""; }
  friend bool operator==(const AssetReference& a, const AssetReference& b) { return a.Name == b.Name; }

  static inline Injected<IEngineService> EngineService;
};

/// Requests an asset. When the asset is loaded, the entity gets a LoadedAssetComponent.
struct AssetRequestComponent : PlainComponent, SharedMarker {
  std::shared_ptr<AssetReference> Reference;
  FIELDS(PlainComponent, Reference)

  static inline Injected<IConfigProvider> ConfigProvider;
};

/// Reads a request from a document of the configuration, below the key "asset". Throws ArgumentError if there is no
/// such document.
std::shared_ptr<AssetRequestComponent> ConfigAssetRequest(std::string_view path);

/// Starts the request, so add this component after AssetRequestComponent.
struct AssetLoadOptions : PlainComponent {
  int Priority = 0;
  int CachePolicy = 1;  // 1 keeps the asset while it is used, 2 forever, other values not at all
  FIELDS(PlainComponent, Priority, CachePolicy)
};

/// Loads the asset within one frame, however long that takes. Add this component before AssetLoadOptions.
struct LoadNowComponent : PlainComponent {};

struct LoadedAssetComponent : PlainComponent {
  std::string Key;  // the asset's path
  Ref<Object> Asset;
  FIELDS(PlainComponent, Key, Asset)
};

/// Sent to a request when its bundles have made progress.
struct LoadingProgressEvent : EcsEvent {
  std::shared_ptr<AssetReference> Reference;
  std::int64_t LoadedBytes = 0;
  float Progress = 0;  // 0 to 1
};

/// Requests an asset for the entity that the event is sent to. The entity gets the asset in a component of the given
/// class, which must derive from LoadedAssetComponent.
struct OwnedAssetRequest : EcsEvent {
  std::string Name;
  const ClassInfo* ComponentType = nullptr;
  int Priority = 0;
  int CachePolicy = 1;
  FIELDS(EcsEvent, Name, ComponentType, Priority, CachePolicy)

  std::shared_ptr<IEntity> RequestEntity;  // set by the handler: the entity that loads the asset
};

/// On the request that was created for an owner.
struct AssetOwnerComponent : PlainComponent {
  const ClassInfo* ComponentType = nullptr;
  std::shared_ptr<IEntity> Owner;
};

}  // namespace game
