#pragma once

#include <filesystem>

#include "framework/framework.h"

namespace game {

/// What the game keeps in the folder of this person's programs: its settings, and an entry in the desktop's menu. Only
/// on Linux.
struct LinuxUserData {
  using Path = std::filesystem::path;

  static void Migrate();
  static Path UserDataDirectory();
  static Path DesktopEntry();
  static std::string DesktopEntryText();
  static void RepairDesktopEntry(const Path& entry);  // after the game has moved to another folder
  static void WriteText(const Path& file, std::string_view text);
  static std::string ShellQuote(std::string_view text);
};

}  // namespace game
