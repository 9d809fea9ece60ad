#pragma once

#include <cstdint>
#include <filesystem>

namespace platform {

/// Manages the files that `WebRequest::Cached` keeps between runs.
struct WebCache {
  static std::filesystem::path Folder();
  static std::int64_t& MaximumSize();      // in bytes, for all files together
  static std::int32_t& ExpirationDelay();  // in seconds since the last use of a file
  static void Trim();                      // deletes expired files, and the oldest files if there are too many bytes
};

}  // namespace platform
