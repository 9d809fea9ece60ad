#pragma once

#include <filesystem>

#include "content/bundles/bundle_catalog.h"

namespace game {

/// Creates the bundles that the game downloads, and their catalogue. The source of a bundle is a folder with a file
/// "bundle.txt" and pictures, which are packed into the bundle.
class BundlePacker {
 public:
  using Path = std::filesystem::path;
  static constexpr std::string_view SourceFile = "bundle.txt";

  void Add(const Path& folder);     // adds a bundle with the name of the folder; throws FormatError or IoError
  void AddAll(const Path& folder);  // adds each subfolder as a bundle
  /// Writes the bundles and the catalogue. Unchanged bundles keep their files; files of removed bundles are deleted.
  void Write(const Path& bundleFolder, const Path& catalogueFile);

  BundleCatalog Catalog;

 private:
  std::map<std::string, std::string> files;  // by name
  std::vector<std::pair<std::string, std::string>> needs;
};

}  // namespace game
