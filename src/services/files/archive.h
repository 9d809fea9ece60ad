#pragma once

#include <filesystem>

#include "framework/framework.h"

namespace game {

enum class ArchiveCompression { None, Gzip, Bzip2 };

struct ArchiveUtil {
  using Path = std::filesystem::path;

  /// Unpacks a gzipped tar archive into the target folder. An archive with links, or with paths that lead out of the
  /// folder, is refused before any file changes.
  static void Extract(const Path& archive, const Path& target);
  static void Extract(std::span<const std::uint8_t> archive, const Path& target);

  static void Pack(const Path& folder, const Path& archive, ArchiveCompression compression,
                   std::function<bool(const Path&)> accept = nullptr);
};

}  // namespace game
