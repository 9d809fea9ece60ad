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

/// What the owner of a job sees of its bundle.
struct BundleRequest {
  explicit BundleRequest(BundleRef bundle) : Bundle(std::move(bundle)) {}

  BundleRef Bundle;
  bool IsDone = false;  // with or without success
  Ref<platform::AssetBundle> AssetBundle;
  std::string Error;   // empty: none
  float Progress = 0;  // of the download; 1 after success
};

enum class BundleTaskState { CheckCache = 0, Download = 1, Downloading = 2, Load = 4, Loading = 8, Done = 9 };
NAMES(BundleTaskState, CheckCache, Download, Downloading, Load, Loading, Done)

/// Brings one bundle from the server into the cache, unless it is there, and opens it.
class BundleTask {
 public:
  static constexpr int DownloadRetries = 2, LoadRetries = 2;
  static constexpr float RetryDelay = 0.5f;  // seconds between two tries to load

  BundleTask(BundleCache& cache, std::shared_ptr<BundleRequest> request);
  ~BundleTask();
  BundleTask(const BundleTask&) = delete;

  bool Tick();  // once per frame; true when it is done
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
  bool Retry();  // false: nothing is left to try

  BundleCache& cache;
  const std::shared_ptr<BundleRequest> request;
  BundleEntry& bundle;
  BundleTaskState state = BundleTaskState::CheckCache;
  FileStream lock;  // held while it is fetched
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
