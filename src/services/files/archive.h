#pragma once

#include <filesystem>

#include "framework/framework.h"

namespace game {

enum class ArchiveCompression { None, Gzip, Bzip2 };

struct ArchiveUtil {
  using Path = std::filesystem::path;

  /// Writes every file of a gzipped tar archive below the target folder, and nothing outside it. The target changes
  /// only when the whole archive was read: links, absolute paths and paths with too many ".." are refused before.
  static void Extract(const Path& archive, const Path& target);
  static void Extract(std::span<const std::uint8_t> archive, const Path& target);

  static void Pack(const Path& folder, const Path& archive, ArchiveCompression compression,
                   std::function<bool(const Path&)> accept = nullptr);
};

}  // namespace game
