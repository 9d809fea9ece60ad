#pragma once

#include <filesystem>
#include <list>

#include "content/bundles/bundle_catalog.h"

namespace game {

class BundleTask;
struct BundleRequest;

/// The bundle files on this machine, and the tasks that fetch and open them.
class BundleCache {
 public:
  using Path = std::filesystem::path;
  static constexpr std::string_view FolderName = "bundle-cache";
  static constexpr std::string_view TempPrefix = "partial/";  // downloads that go on stand in a folder of their own
  static constexpr std::string_view LockExtension = ".lock";
  static constexpr std::size_t MinBundlesForCleanup = 100;

  BundleCache(std::shared_ptr<BundleCatalog> catalog, std::string baseUrl);  // becomes the instance
  ~BundleCache();
  BundleCache(const BundleCache&) = delete;
  static BundleCache* Instance();  // the latest one; may be none
  static void ResetStatic();       // ends its tasks

  const std::shared_ptr<BundleCatalog> Catalog;
  const std::string BaseUrl;
  const Path Folder;

  Path CachePath(const BundleEntry& bundle) const { return Folder / bundle.FileName(); }
  Path TempPath(const BundleEntry& bundle) const { return Folder / (std::string(TempPrefix) + bundle.FileName()); }
  Path LockPath(const BundleEntry& bundle) const { return LockOf(TempPath(bundle)); }
  static Path LockOf(const Path& partial) { return partial.string() + std::string(LockExtension); }
  bool IsCached(const BundleEntry& bundle) const;
  bool DeleteCached(const BundleEntry& bundle);    // false when the disk refuses
  void CommitDownload(const BundleEntry& bundle);  // the finished file takes its place
  void DeleteStaleFiles();                         // those that no bundle of the catalogue has
  std::int64_t MissingBytes() const;

  std::shared_ptr<BundleRequest> Enqueue(const BundleRef& bundle);
  bool Cancel(const BundleRequest& request);  // false once its file is being opened
  void Update();                              // once per frame
  void DisposeAll();

  static Path ChooseFolder();
  static bool IsWritableFolder(const Path& path);

 private:
  std::list<std::unique_ptr<BundleTask>> tasks;
};

/// Whether the disk has room for all bundles that are missing: takes the space, and gives it back.
bool DiskSpaceReservation(const BundleCache& cache);

/// On the entity of the content, once the cache is ready.
struct BundleCacheComponent : PlainComponent {
  std::shared_ptr<BundleCache> Cache;
};

}  // namespace game
