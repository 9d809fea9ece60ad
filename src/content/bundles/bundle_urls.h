#pragma once

#include "framework/framework.h"

namespace game {

/// Builds the names of bundle files and their addresses on the server.
struct BundleUrls {
  static constexpr std::string_view CatalogueFile = "catalogue.json";  // in the folder of the installation
  static constexpr std::string_view BundleExtension = ".bundle";

  static std::string FileName(std::string_view name, std::uint32_t crc);  // "icons_0f12ab34.bundle"
  static std::string Url(std::string_view base, std::string_view fileName);
};

/// Names the server's folder with the bundles for this platform.
struct BundlePlatform {
  static std::string Name();  // throws InvalidOperationError for unsupported platforms
};

}  // namespace game
