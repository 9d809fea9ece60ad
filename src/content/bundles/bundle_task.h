#pragma once

#include <filesystem>

#include "content/bundles/bundle_catalog.h"
#include "platform/machine/files.h"

namespace platform {
class AssetBundle;
struct AssetBundleCreateRequest;
}  // namespace platform

namespace game {

class BundleCache;
class ResumableFileDownload;

/// Holds the state of a bundle's download, for the owner of the job.
struct BundleRequest {
  explicit BundleRequest(BundleRef bundle) : Bundle(std::move(bundle)) {}

  BundleRef Bundle;
  bool IsDone = false;  // after success or failure
  Ref<platform::AssetBundle> AssetBundle;
  std::string Error;   // empty without an error
  float Progress = 0;  // from 0 to 1 during the download; 1 after success
};

enum class BundleTaskState { CheckCache = 0, Download = 1, Downloading = 2, Load = 4, Loading = 8, Done = 9 };
NAMES(BundleTaskState, CheckCache, Download, Downloading, Load, Loading, Done)

/// Downloads a bundle into the cache, unless the cache has it, and opens the bundle.
class BundleTask {
 public:
  static constexpr int DownloadRetries = 2, LoadRetries = 2;
  static constexpr float RetryDelay = 0.5f;  // seconds between two attempts to load

  BundleTask(BundleCache& cache, std::shared_ptr<BundleRequest> request);
  ~BundleTask();
  BundleTask(const BundleTask&) = delete;

  bool Tick();  // call once per frame; returns true when the task is done
  void Delay(float seconds);
  bool CanCancel() const { return state <= BundleTaskState::Downloading; }
  BundleTaskState State() const { return state; }
  const std::shared_ptr<BundleRequest>& Request() const { return request; }

 private:
  void Step();
  void CheckCache();
  bool HoldDownload();
  void StartDownload();
  void WatchDownload();
  bool IsGenuine(const std::filesystem::path& file) const;
  void Load();
  void WatchLoad();
  void Finish();
  void Fail(std::string why);
  bool Retry();  // false if no attempts are left

  BundleCache& cache;
  const std::shared_ptr<BundleRequest> request;
  BundleEntry& bundle;
  BundleTaskState state = BundleTaskState::CheckCache;
  FileStream lock;  // held during the download
  std::unique_ptr<ResumableFileDownload> download;
  std::shared_ptr<AssetBundleCreateRequest> loadRequest;
  int downloadRetriesLeft = DownloadRetries, loadRetriesLeft = LoadRetries;
  float nextTime = 0;
  std::string url, error;
  float progress = 0;
  Ref<AssetBundle> result;
  bool isDone = false;
};

}  // namespace game
