#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>

#include "platform/core/object.h"
#include "platform/core/operation.h"

namespace platform {

/// Assets that come with the program, by path. What is added outside of a run stays for all runs.
struct Resources {
  static void Add(const std::string& path, Ref<Object> asset);
  static void Add(const std::string& path, std::function<Ref<Object>()> maker);  // made at the first load
  template <class T>
  static Ref<T> Load(const std::string& path) {  // none for an unknown path, and for another class
    Ref<Object> found = Load(path);
    return Ref<T>(dynamic_cast<T*>(found.Pointer()));
  }
  static Ref<Object> Load(const std::string& path);
  static std::shared_ptr<AsyncOperation> UnloadUnusedAssets();  // those that can be made again
};

class AssetBundle;
struct AssetBundleCreateRequest : AsyncOperation {
  Ref<platform::AssetBundle> AssetBundle;  // none for a bad file, a wrong checksum, or one that is loaded already
};
struct AssetBundleRequest : AsyncOperation {
  Ref<Object> Asset;  // none for an unknown path
};

/// A text file that lists assets and scenes. Makers are functions registered by name; their argument may name a file
/// beside the bundle.
///
///     asset Vehicles/Marina, GameObject, MarinaPrefab
///     asset Icons/Marina.png, Texture2D, Picture, marina.png
///     scene Harbour
class AssetBundle : public Object {
 public:
  struct Source {
    std::string AssetPath, Argument;
    std::filesystem::path File;  // the argument as a file below the bundle's folder; empty for any other place
  };
  using Maker = std::function<Ref<Object>(const Source&)>;
  static void RegisterMaker(const std::string& name, Maker maker);  // outside of a run: for all runs

  static std::shared_ptr<AssetBundleCreateRequest> LoadFromFileAsync(const std::filesystem::path& path,
                                                                     std::uint32_t crc = 0);
  Ref<Object> LoadAsset(const std::string& path, const ClassInfo& type);  // the same one each time
  std::shared_ptr<AssetBundleRequest> LoadAssetAsync(const std::string& path, const ClassInfo& type);
  bool IsStreamedSceneAssetBundle() const;  // it has scenes
  void Unload(bool allObjects);             // or only the bundle: what was loaded from it stays

  struct Content;
  explicit AssetBundle(std::unique_ptr<Content> content);
  ~AssetBundle() override;
  FIELDS(Object)

 private:
  std::unique_ptr<Content> content;
};

}  // namespace platform
