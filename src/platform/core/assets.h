#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>

#include "platform/core/object.h"
#include "platform/core/operation.h"

namespace platform {

/// Assets that come with the program, by path.
struct Resources {
  static void Add(const std::string& path, Ref<Object> asset);
  static void Add(const std::string& path, std::function<Ref<Object>()> maker);  // made at the first load
  template <class T>
  static Ref<T> Load(const std::string& path) {  // none for an unknown path, and for another class
    Ref<Object> found = Load(path);
    return Ref<T>(dynamic_cast<T*>(found.Pointer()));
  }
  static Ref<Object> Load(const std::string& path);
  static void UnloadUnusedAssets();
};

class AssetBundle;
struct AssetBundleCreateRequest : AsyncOperation {
  Ref<platform::AssetBundle> AssetBundle;  // none for a bad file, a wrong checksum, or one that is loaded already
};
struct AssetBundleRequest : AsyncOperation {
  Ref<Object> Asset;  // none for an unknown path
};

/// A file of assets and scenes: one line `asset path, class, maker[, argument]` each, or `scene name`.
///
/// Makers are functions registered by name; their argument may name a file beside the bundle.
class AssetBundle : public Object {
 public:
  struct Source {
    std::string AssetPath, Argument;
    std::filesystem::path File;  // the argument as a file beside the bundle
  };
  using Maker = std::function<Ref<Object>(const Source&)>;
  static void RegisterMaker(const std::string& name, Maker maker);

  static std::shared_ptr<AssetBundleCreateRequest> LoadFromFileAsync(const std::filesystem::path& path,
                                                                     std::uint32_t crc = 0);
  Ref<Object> LoadAsset(const std::string& path, const ClassInfo& type);
  std::shared_ptr<AssetBundleRequest> LoadAssetAsync(const std::string& path, const ClassInfo& type);
  bool IsStreamedSceneAssetBundle() const;
  void Unload(bool allObjects);

  struct Content;
  explicit AssetBundle(std::unique_ptr<Content> content);
  ~AssetBundle() override;
  FIELDS(Object)

 private:
  std::unique_ptr<Content> content;
};

}  // namespace platform
