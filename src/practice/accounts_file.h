#pragma once

#include <filesystem>
#include <functional>

namespace game {

/// Keeps the accounts of the practice server in one file that only its owner can read.
struct AccountsFile {
  /// Loads the accounts from the file. If another server has locked the file, this server saves nothing. Returns false,
  /// and loads nothing, if the file is locked and `isServed` returns true: then the other server can be used.
  static bool Open(std::filesystem::path file, const std::function<bool()>& isServed = {});
  static bool IsOpen();  // whether this server saves the accounts
  static void Save();    // does nothing if no file is open or nothing has changed

  /// Renames a damaged file, so that the next `Save` creates a new one.
  static void PutAside(std::string_view reason);
};

}  // namespace game
