#pragma once

#include "framework/component.h"

namespace platform {
class AssetBundle;
struct AssetBundleRequest;
}  // namespace platform

namespace game {

/// Loads one asset over several frames.
struct IAssetLoadOperation {
  virtual ~IAssetLoadOperation() = default;
  virtual void Start() = 0;
  virtual bool IsStarted() const = 0;
  virtual bool IsDone() const = 0;
  virtual Ref<Object> Result() const = 0;      // null until the asset is loaded, and always for scenes
  virtual const std::string& Key() const = 0;  // the asset's path
};

/// Loads an asset from an open bundle. A bundle of scenes needs no further loading: the scene loader already knows its
/// scenes.
class AssetLoadOperation final : public IAssetLoadOperation {
 public:
  AssetLoadOperation(Ref<platform::AssetBundle> bundle, std::string path, const ClassInfo& type)
      : bundle(std::move(bundle)), path(std::move(path)), type(type) {}
  void Start() override;
  bool IsStarted() const override { return isStarted; }
  bool IsDone() const override;
  Ref<Object> Result() const override;
  const std::string& Key() const override { return path; }

 private:
  Ref<platform::AssetBundle> bundle;
  std::string path;
  const ClassInfo& type;
  std::shared_ptr<platform::AssetBundleRequest> loadRequest;
  bool isSceneBundle = false, isStarted = false;
};

/// On a request whose bundles are open.
struct AssetLoadingComponent : PlainComponent {
  std::shared_ptr<IAssetLoadOperation> Operation;
};

}  // namespace game
