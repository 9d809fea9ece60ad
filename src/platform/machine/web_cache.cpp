/*
 * Limits the downloaded files by age and total size. Trim sorts them from the latest use to the
 * earliest and adds up their sizes in this order, so the files unused for longest go first.
 */
#include "platform/machine/web_cache.h"

#include <algorithm>
#include <chrono>

#include "platform/machine/application.h"
#include "platform/machine/files.h"

namespace platform {

namespace fs = std::filesystem;

fs::path WebCache::Folder() { return Application::TemporaryPath() / "web-cache"; }

std::int64_t& WebCache::MaximumSize() {
  // The default is the largest number, so size deletes nothing until a caller lowers it through
  // the reference.
  static PerRun<std::int64_t> size = std::numeric_limits<std::int64_t>::max();
  return size;
}
std::int32_t& WebCache::ExpirationDelay() {
  static PerRun<std::int32_t> delay = std::numeric_limits<std::int32_t>::max();
  return delay;
}

void WebCache::Trim() {
  struct Entry {
    fs::file_time_type Used;
    std::int64_t Size;
    fs::path Path;
  };
  std::vector<Entry> entries;
  std::error_code failure;  // ignored, because the next download tries again
  // If the folder is missing, the loop has no rounds and nothing is deleted.
  for (auto& file : fs::directory_iterator(Folder(), failure)) {
    const fs::file_time_type used = file.last_write_time(failure);
    const std::uintmax_t size = failure ? 0 : file.file_size(failure);
    if (!failure) entries.push_back({used, static_cast<std::int64_t>(size), file.path()});
  }
  std::ranges::sort(entries, std::greater(), &Entry::Used);
  const fs::file_time_type oldest = fs::file_time_type::clock::now() - std::chrono::seconds(ExpirationDelay());
  std::int64_t size = 0;
  for (const Entry& entry : entries) {
    // Deleted files still count: with a limit of 100, sizes 60, 50 and 10 add up to 60, 110 and
    // 120, so the last two go.
    size += entry.Size;
    if (size > MaximumSize() || entry.Used < oldest) fs::remove(entry.Path, failure);
  }
}

}  // namespace platform
