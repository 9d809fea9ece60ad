#pragma once

#include <filesystem>
#include <list>

#include "content/bundles/bundle_catalog.h"

namespace game {

class BundleTask;
struct BundleRequest;

/// Manages the bundle files on this machine, and the tasks that download and open them.
class BundleCache {
 public:
  using Path = std::filesystem::path;
  static constexpr std::string_view FolderName = "bundle-cache";
  static constexpr std::string_view TempPrefix = "partial/";  // subfolder for unfinished downloads
  static constexpr std::string_view LockExtension = ".lock";
  static constexpr std::size_t MinBundlesForCleanup = 100;

  BundleCache(std::shared_ptr<BundleCatalog> catalog, std::string baseUrl);  // the new cache becomes `Instance()`
  ~BundleCache();
  BundleCache(const BundleCache&) = delete;
  static BundleCache* Instance();  // the latest cache; can be null
  static void ResetStatic();       // ends the tasks of the instance

  const std::shared_ptr<BundleCatalog> Catalog;
  const std::string BaseUrl;
  const Path Folder;

  Path CachePath(const BundleEntry& bundle) const { return Folder / bundle.FileName(); }
  Path TempPath(const BundleEntry& bundle) const { return Folder / (std::string(TempPrefix) + bundle.FileName()); }
  Path LockPath(const BundleEntry& bundle) const { return LockOf(TempPath(bundle)); }
  static Path LockOf(const Path& partial) { return partial.string() + std::string(LockExtension); }
  bool IsCached(const BundleEntry& bundle) const;
  bool DeleteCached(const BundleEntry& bundle);    // false if the file cannot be deleted
  void CommitDownload(const BundleEntry& bundle);  // moves the finished file to its place in the cache
  void DeleteStaleFiles();                         // files that do not belong to any bundle of the catalogue
  std::int64_t MissingBytes() const;

  std::shared_ptr<BundleRequest> Enqueue(const BundleRef& bundle);
  bool Cancel(const BundleRequest& request);  // false if the bundle is already being opened
  void Update();                              // call once per frame
  void DisposeAll();

  static Path ChooseFolder();
  static bool IsWritableFolder(const Path& path);

 private:
  std::list<std::unique_ptr<BundleTask>> tasks;
};

/// Whether the disk has room for all missing bundles. Reserves the space with temporary files, then deletes them.
bool DiskSpaceReservation(const BundleCache& cache);

/// On the content entity, once the cache is ready.
struct BundleCacheComponent : PlainComponent {
  std::shared_ptr<BundleCache> Cache;
};

}  // namespace game
