/*
 * Brings one bundle from the server to an opened asset bundle, as a state machine that is advanced
 * once per frame. A missing bundle passes through CheckCache, Download, Downloading, Load, Loading
 * and Done; a cached one goes from CheckCache straight to Load, and failures lead back to an
 * earlier state until the attempts are used up. Tick copies the outcome to the shared
 * BundleRequest, where the owner of the job reads it.
 */
#include "content/bundles/bundle_task.h"

#include "content/bundles/bundle_cache.h"
#include "content/bundles/bundle_urls.h"
#include "framework/needs/log.h"
#include "net/downloads/resumable_file_download.h"
#include "platform/core/assets.h"
#include "platform/machine/files.h"
#include "services/crypto/signature.h"

namespace game {
namespace {

ILog& Logger() { return Log::LoggerOf<BundleTask>(); }

}  // namespace

// The entry is reached through the request's BundleRef, which keeps it alive as long as this task
// holds the request.
BundleTask::BundleTask(BundleCache& cache, std::shared_ptr<BundleRequest> asked)
    : cache(cache), request(std::move(asked)), bundle(*request->Bundle) {}
BundleTask::~BundleTask() = default;  // a bundle that is still being opened closes by itself

void BundleTask::Delay(float seconds) { nextTime = Time::RealtimeSinceStartup() + seconds; }

bool BundleTask::Tick() {
  BundleTaskState before;
  // Repeats while the state changes, so that a cached bundle gets from CheckCache to Loading in
  // one frame. A delay set by a step ends the loop at the time check.
  do {
    if (Time::RealtimeSinceStartup() < nextTime) return isDone;
    before = state;
    try {
      Step();
    } catch (const platform::Error& failure) {  // usually a disk error; other tasks continue
      Fail(FormatText("{0} cannot be cached: {1}", bundle.FileName(), failure.Message()));
    }
  } while (state != before);
  request->IsDone = isDone;
  request->AssetBundle = result;
  request->Progress = progress;
  request->Error = error;
  return isDone;
}

void BundleTask::Step() {
  switch (state) {
    case BundleTaskState::CheckCache:
      return CheckCache();
    case BundleTaskState::Download:
      return StartDownload();
    case BundleTaskState::Downloading:
      return WatchDownload();
    case BundleTaskState::Load:
      return Load();
    case BundleTaskState::Loading:
      return WatchLoad();
    case BundleTaskState::Done:
      return Finish();
  }
}

void BundleTask::CheckCache() { state = cache.IsCached(bundle) ? BundleTaskState::Load : BundleTaskState::Download; }

/// Locks the download of the bundle. Returns false while another game in the same folder downloads the bundle.
bool BundleTask::HoldDownload() {
  // After a failed download the lock is still held for the next attempt.
  if (lock.IsOpen()) return true;
  try {
    Directory::Create(cache.LockPath(bundle).parent_path());
    lock = File::Open(cache.LockPath(bundle), FileMode::OpenOrCreate, FileShare::None);
    return true;
  } catch (const FileInUseError&) {
    return false;
  }
}

void BundleTask::StartDownload() {
  if (!HoldDownload()) {
    Delay(RetryDelay);
    state = BundleTaskState::CheckCache;
    return;
  }
  if (cache.IsCached(bundle)) {  // another game has just finished the download
    state = BundleTaskState::Load;
    return;
  }
  url = BundleUrls::Url(cache.BaseUrl, bundle.FileName());
  if (downloadRetriesLeft < DownloadRetries) {  // a changed address, so that no cache repeats the failed answer
    url = FormatText("{0}?again={1}", url, Random::Value());
  }
  Debug::Log("Downloading " + url);
  download = std::make_unique<ResumableFileDownload>(url, cache.TempPath(bundle), bundle.Size);
  state = BundleTaskState::Downloading;
}

void BundleTask::WatchDownload() {
  progress = download->Progress();
  if (download->Error().empty()) {
    // The error is read again after these calls, since they may have changed it.
    if (!download->CheckStall() && !download->IsTransferring()) download->Complete();
    if (download->Error().empty() && download->IsTransferring()) return;
  }
  const std::string failure = download->Error();
  download = nullptr;
  if (failure.empty()) {
    // Commits while the lock is still held, so that the next game to get it finds the bundle in
    // the cache and skips the download.
    cache.CommitDownload(bundle);
    File::Delete(cache.LockPath(bundle));
    lock.Close();
    // Starting from 2, failures find 2, 1 and 0 here, so the third one ends the task. Retry draws
    // on the same counter.
    state = BundleTaskState::Load;
  } else if (downloadRetriesLeft-- <= 0) {
    Fail(FormatText("{0}: {1}", failure, url));
  } else {
    Logger().Warn(
        FormatText("Starting attempt {0} for {1}: {2}", DownloadRetries - downloadRetriesLeft + 2, url, failure));
    state = BundleTaskState::Download;
  }
}

bool BundleTask::IsGenuine(const std::filesystem::path& file) const {
  return bundle.Sha256.empty() || Sha256(File::ReadAllBytes(file)) == bundle.Sha256;
}

void BundleTask::Load() {
  const auto path = cache.CachePath(bundle);
  // The cheap checks come first, since the hash needs the whole file in memory.
  if (File::Exists(path) && File::Length(path) == bundle.Size && IsGenuine(path)) {
    loadRequest = AssetBundle::LoadFromFileAsync(path, bundle.Crc);
    state = BundleTaskState::Loading;
  } else if (!Retry()) {
    Fail(FormatText("the file of the bundle {0} is damaged: {1}", bundle.Name, path.string()));
  }
}

void BundleTask::WatchLoad() {
  if (!loadRequest->IsDone()) return;
  result = loadRequest->AssetBundle;
  if (result) {
    state = BundleTaskState::Done;
  } else if (!Retry()) {
    Fail(FormatText("the bundle {0} cannot be opened", bundle.Name));
  }
}

void BundleTask::Fail(std::string why) {
  error = std::move(why);
  state = BundleTaskState::Done;
}

void BundleTask::Finish() {
  download = nullptr;
  lock.Close();
  // A bundle from the cache had no download, so its progress is still 0 here.
  if (error.empty()) progress = 1;
  isDone = true;
}

bool BundleTask::Retry() {
  // A file that does not open is tried twice more, 0.5 seconds apart, and then replaced by a new
  // download. The counter is not refilled, so a file downloaded again gets a single try.
  if (loadRetriesLeft-- > 0) {
    Delay(RetryDelay);
    Logger().Warn(FormatText("Opening the bundle {0} again", bundle.Name));
    state = BundleTaskState::Load;
    return true;
  }
  if (downloadRetriesLeft-- < 1) return false;
  Logger().Warn(FormatText("The bundle {0} is damaged, downloading it again", bundle.Name));
  // The file has to go first: StartDownload returns to Load while the cache still has the bundle.
  if (!cache.DeleteCached(bundle)) return false;
  state = BundleTaskState::Download;
  return true;
}

}  // namespace game
