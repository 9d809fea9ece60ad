#pragma once

#include <filesystem>

namespace game {

/// Keeps the accounts of the practice server in one file, which only its player can read.
struct AccountsFile {
  /// With the accounts that stand there already. While another server has them open, this one saves nothing.
  static void Open(std::filesystem::path file);
  static void Save();  // if something has changed. Harmless while no file is open

  /// The next one to save begins anew; what cannot be understood stays beside it.
  static void PutAside(std::string_view reason);
};

}  // namespace game
