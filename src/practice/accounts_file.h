#pragma once

#include <filesystem>

namespace game {

/// Keeps the accounts of the practice server in one file that only its owner can read.
struct AccountsFile {
  /// Loads the accounts from the file. If another server has locked the file, this server saves nothing.
  static void Open(std::filesystem::path file);
  static void Save();  // does nothing if no file is open or nothing has changed

  /// Renames a damaged file, so that the next `Save` creates a new one.
  static void PutAside(std::string_view reason);
};

}  // namespace game
