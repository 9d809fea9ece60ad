#pragma once

#include <cstdint>
#include <filesystem>

namespace platform {

/// The files that `WebRequest::Cached` keeps for later runs.
struct WebCache {
  static std::filesystem::path Folder();
  static std::int64_t& MaximumSize();      // bytes, of all together
  static std::int32_t& ExpirationDelay();  // seconds since a file was used last
  static void Trim();                      // deletes what has expired, and the oldest of what is too much
};

}  // namespace platform
