#pragma once

#include <filesystem>

#include "framework/framework.h"

namespace game {

/// How an update went: the new build writes it into the installation, the updated game reads it.
struct LauncherSettings {
  bool Success = true;
  std::string Version;  // that was installed
  std::string Error, Details;

  void ReadFrom(std::string_view document);  // FormatError
  std::string ToText() const;
};

struct LauncherSettingsFile {
  static std::filesystem::path In(const std::filesystem::path& installation);
  static void Save(const std::filesystem::path& file, const LauncherSettings& settings);  // a failure is only logged
};

}  // namespace game
