#pragma once

#include <filesystem>

#include "content/bundles/bundle_catalog.h"

namespace game {

/// Makes the bundles that the game downloads, and their catalogue, from folders with a file "bundle.txt" and the
/// pictures that it names. A bundle travels alone: the files are packed into it.
class BundlePacker {
 public:
  using Path = std::filesystem::path;
  static constexpr std::string_view SourceFile = "bundle.txt";

  void Add(const Path& folder);     // the folder's name is that of the bundle; FormatError, IoError
  void AddAll(const Path& folder);  // each folder in it
  /// Bundles that did not change keep their files; those that are no longer there go.
  void Write(const Path& bundleFolder, const Path& catalogueFile);

  BundleCatalog Catalog;

 private:
  std::map<std::string, std::string> files;  // by name
  std::vector<std::pair<std::string, std::string>> needs;
};

}  // namespace game
