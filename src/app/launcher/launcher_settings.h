#pragma once

#include <filesystem>

#include "framework/framework.h"

namespace game {

/// The result of an update. The new build writes the result into the installation, and the updated game reads it.
struct LauncherSettings {
  bool Success = true;
  std::string Version;  // installed version
  std::string Error, Details;

  void ReadFrom(std::string_view document);  // throws FormatError
  std::string ToText() const;
};

struct LauncherSettingsFile {
  static std::filesystem::path In(const std::filesystem::path& installation);
  /// Logs a failure instead of throwing it.
  static void Save(const std::filesystem::path& file, const LauncherSettings& settings);
};

}  // namespace game
