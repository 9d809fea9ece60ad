#pragma once

#include <filesystem>

#include "framework/framework.h"

namespace game {

/// Manages the game's files in the user's home folder: settings, and an entry in the menu of the desktop. Only used on
/// Linux.
struct LinuxUserData {
  using Path = std::filesystem::path;

  static void Migrate();
  static Path UserDataDirectory();
  static Path DesktopEntry();
  static std::string DesktopEntryText();
  static void RepairDesktopEntry(const Path& entry);  // after the game was moved to another folder
  static void WriteText(const Path& file, std::string_view text);
  static std::string ShellQuote(std::string_view text);
};

}  // namespace game
