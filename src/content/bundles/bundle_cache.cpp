/*
 * Keeps the bundle files in one folder and runs the tasks that fill it. Enqueue adds a task,
 * Update ticks each task until it reports its end, and Cancel or DisposeAll drops tasks early. A
 * download is written to the temporary path, and CommitDownload moves it to its final one. A
 * bundle counts as cached when a file exists at that final path; the content is not examined here.
 */
#include "content/bundles/bundle_cache.h"

#include "content/bundles/bundle_task.h"
#include "content/bundles/bundle_urls.h"
#include "framework/needs/log.h"
#include "platform/machine/application.h"
#include "platform/machine/files.h"
#include "services/application/app_platform.h"
#include "services/files/file_transaction.h"

namespace game {
namespace {

constexpr std::int64_t reservedPiece = 314'572'800;  // 300 MiB
constexpr std::int64_t spareBytes = 52'428'800;      // 50 MiB

PerRun<BundleCache*> instance = nullptr;

// A read-only file cannot be deleted on Windows, so the attributes go first.
void Remove(const std::filesystem::path& file) {
  File::ClearAttributes(file);
  File::Delete(file);
}

}  // namespace

// Construction already touches the disk, because ChooseFolder creates and probes folders.
BundleCache::BundleCache(std::shared_ptr<BundleCatalog> catalog, std::string baseUrl)
    : Catalog(std::move(catalog)), BaseUrl(std::move(baseUrl)), Folder(ChooseFolder()) {
  instance = this;
}
BundleCache::~BundleCache() {
  // A newer cache may have taken over the instance, and its pointer must survive the end of this
  // one.
  if (Instance() == this) instance = nullptr;
}

BundleCache* BundleCache::Instance() { return instance; }
void BundleCache::ResetStatic() {
  if (Instance()) Instance()->DisposeAll();
}

BundleCache::Path BundleCache::ChooseFolder() {
  Path installed = AppPlatform::InstallFolder() / FolderName / BundlePlatform::Name();
  Path own =
      Application::LocalDataPath() / Application::ProductName() / "content" / FolderName / BundlePlatform::Name();
  // The installation folder wins if it is writable, and also if neither folder is. The own folder
  // is not even created when the first test succeeds.
  return IsWritableFolder(installed) || !IsWritableFolder(own) ? installed : own;
}

bool BundleCache::IsWritableFolder(const Path& path) {
  try {
    Directory::Create(path);
    // The random number keeps two running games from using the same probe file, barring a rare
    // coincidence.
    Path probe = path / FormatText("probe-{0}.tmp", Random::Range(0, std::numeric_limits<std::int32_t>::max()));
    File::Open(probe, FileMode::OpenOrCreate).Close();
    File::Delete(probe);
    return true;
  } catch (const std::exception&) {
    return false;
  }
}

bool BundleCache::IsCached(const BundleEntry& bundle) const { return File::Exists(CachePath(bundle)); }

bool BundleCache::DeleteCached(const BundleEntry& bundle) {
  try {
    if (IsCached(bundle)) Remove(CachePath(bundle));
    return true;
  } catch (const IoError&) {
    return false;
  }
}

void BundleCache::CommitDownload(const BundleEntry& bundle) {
  // The old file makes way for the move. If the move then throws, the bundle counts as not cached.
  if (IsCached(bundle)) Remove(CachePath(bundle));
  File::Move(TempPath(bundle), CachePath(bundle));
}

void BundleCache::DeleteStaleFiles() {
  OrderedSet<std::string> names;
  for (auto& bundle : Catalog->Bundles) names.Add(bundle->FileName());
  // With a tiny or empty catalogue nearly every file would look stale and the cache would be
  // wiped. 99 names skip the clean-up, 100 allow it.
  if (names.size() < MinBundlesForCleanup) {
    return Debug::Log(FormatText("Cache clean-up skipped: the catalogue has only {0} bundles", names.size()));
  }
  // Searches the whole path and not just its end, so lock files, whose names continue after the
  // bundle extension, are found too.
  auto isBundle = [](const Path& path) { return path.string().find(BundleUrls::BundleExtension) != std::string::npos; };
  for (const Path& file : FileSystemUtil::EnumerateFiles(Folder, isBundle)) {
    if (names.Contains(file.filename().string())) continue;
    auto log = [&](const Error& failure) {
      Log::LoggerOf<BundleCache>().Error(
          FormatText("Cannot delete the old file {0}: {1}", file.filename().string(), failure.Message()));
    };
    try {
      const Path lockPath = file.extension() == LockExtension ? file : LockOf(file);
      FileStream lock;
      // Opening without sharing fails while another process holds the lock, and the file is then
      // left alone. The stream stays open until the deletion is over.
      if (File::Exists(lockPath)) lock = File::Open(lockPath, FileMode::Open, FileShare::None);
      Remove(file);
    } catch (const FileInUseError&) {  // another game is downloading the file
    } catch (const IoError& failure) {
      log(failure);
    } catch (const AccessDeniedError& failure) {
      log(failure);
    }
  }
}

std::int64_t BundleCache::MissingBytes() const {
  std::int64_t missing = 0;
  // A partial download does not reduce the sum: the bundle counts with its full size until it is
  // committed.
  for (auto& bundle : Catalog->Bundles) missing += IsCached(*bundle) ? 0 : bundle->Size;
  return missing;
}

bool DiskSpaceReservation(const BundleCache& cache) {
  // For 700,000,000 missing bytes the count is 2 + 1 = 3: two pieces of 314,572,800 and a last one
  // of 70,854,400 + 52,428,800 = 123,283,200. With nothing missing, one file of the spare size
  // remains.
  const std::int64_t missing = cache.MissingBytes(), count = missing / reservedPiece + 1;
  Debug::Log(FormatText("Missing bundles: {0} bytes", missing));
  std::vector<std::pair<std::filesystem::path, FileStream>> files;
  // Runs on every way out. Each stream is closed before its file is deleted, since Windows refuses
  // to delete a file opened without delete sharing.
  ScopeExit remove([&] {
    for (auto& [path, stream] : files) {
      stream.Close();
      Guarded({}, [&] { File::Delete(path); });
    }
  });
  try {
    for (std::int64_t i = 0; i < count; ++i) {
      auto path = cache.Folder / FormatText("reserved-{0}", i);
      files.emplace_back(path, File::Open(path, FileMode::OpenOrCreate));
    }
  } catch (const std::exception&) {
    // Failing to create the files says nothing about free space, so it does not count as a full
    // disk.
    return true;
  }
  try {
    for (std::int64_t i = 0; i + 1 < count; ++i) files[i].second.SetLength(reservedPiece);
    files.back().second.SetLength(missing % reservedPiece + spareBytes);
    return true;
  } catch (const IoError&) {
    return false;
  }
}

std::shared_ptr<BundleRequest> BundleCache::Enqueue(const BundleRef& bundle) {
  auto request = std::make_shared<BundleRequest>(bundle);
  tasks.push_back(std::make_unique<BundleTask>(*this, request));
  return request;
}

bool BundleCache::Cancel(const BundleRequest& request) {
  // Compares addresses, so the caller must pass the very object that Enqueue returned and not a
  // copy.
  auto task = std::find_if(tasks.begin(), tasks.end(), [&](auto& task) { return task->Request().get() == &request; });
  if (task == tasks.end() || !(*task)->CanCancel()) return false;
  tasks.erase(task);
  return true;
}

void BundleCache::Update() {
  // Erasing from a list leaves the other iterators valid, and a task enqueued during a Tick is
  // reached in the same pass. A Tick must not cancel its own task, because that would invalidate
  // the iterator in use here.
  for (auto task = tasks.begin(); task != tasks.end();) {
    task = (*task)->Tick() ? tasks.erase(task) : std::next(task);
  }
}

void BundleCache::DisposeAll() { tasks.clear(); }

}  // namespace game
