#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>

#include "platform/core/object.h"
#include "platform/core/operation.h"

namespace platform {

/// Assets that come with the program, by path. Makers that are added outside of a run stay for all runs.
struct Resources {
  static void Add(const std::string& path, Ref<Object> asset);
  static void Add(const std::string& path, std::function<Ref<Object>()> maker);  // called at the first load
  template <class T>
  static Ref<T> Load(const std::string& path) {  // null for an unknown path or another class
    Ref<Object> found = Load(path);
    return Ref<T>(dynamic_cast<T*>(found.Pointer()));
  }
  static Ref<Object> Load(const std::string& path);
  static std::shared_ptr<AsyncOperation> UnloadUnusedAssets();  // unloads only assets that can be made again
};

class AssetBundle;
struct AssetBundleCreateRequest : AsyncOperation {
  Ref<platform::AssetBundle> AssetBundle;  // null for a bad file, a wrong checksum, or a bundle that is already loaded
};
struct AssetBundleRequest : AsyncOperation {
  Ref<Object> Asset;  // null for an unknown path
};

/// A text file that lists assets and scenes. The line of an asset has its path, its class, the name of its maker, and
/// an argument for the maker, such as a file next to the bundle. Makers are functions that `RegisterMaker` has named.
///
///     asset Vehicles/Marina, GameObject, MarinaPrefab
///     asset Icons/Marina.png, Texture2D, Picture, marina.png
///     scene Harbour
class AssetBundle : public Object {
 public:
  struct Source {
    std::string AssetPath, Argument;
    std::filesystem::path File;  // the argument as a file below the bundle's folder; empty if it leads elsewhere
  };
  using Maker = std::function<Ref<Object>(const Source&)>;
  // Makers registered outside of a run stay for all runs.
  static void RegisterMaker(const std::string& name, Maker maker);

  static std::shared_ptr<AssetBundleCreateRequest> LoadFromFileAsync(const std::filesystem::path& path,
                                                                     std::uint32_t crc = 0);
  Ref<Object> LoadAsset(const std::string& path, const ClassInfo& type);  // returns the same object each time
  std::shared_ptr<AssetBundleRequest> LoadAssetAsync(const std::string& path, const ClassInfo& type);
  bool IsStreamedSceneAssetBundle() const;  // true if the bundle has scenes
  void Unload(bool allObjects);             // false unloads only the bundle and keeps its loaded assets

  struct Content;
  explicit AssetBundle(std::unique_ptr<Content> content);
  ~AssetBundle() override;
  FIELDS(Object)

 private:
  std::unique_ptr<Content> content;
};

}  // namespace platform
