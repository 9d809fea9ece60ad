#pragma once

#include <filesystem>

namespace game {

/// Keeps the accounts of the practice server in one file, which only its player can read.
struct AccountsFile {
  static void Open(std::filesystem::path file);  // with the accounts that stand there already
  static void Save();                            // if something has changed. Harmless while no file is open

  /// The next one to save begins anew; what cannot be understood stays beside it.
  static void PutAside(std::string_view reason);
};

}  // namespace game
