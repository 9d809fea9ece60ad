#pragma once

#include "framework/framework.h"

namespace game {

/// Names of bundle files, and where they lie on the server.
struct BundleUrls {
  static constexpr std::string_view CatalogueFile = "catalogue.json";  // in the installation
  static constexpr std::string_view BundleExtension = ".bundle";

  static std::string FileName(std::string_view name, std::uint32_t crc);  // "icons_0f12ab34.bundle"
  static std::string Url(std::string_view base, std::string_view fileName);
};

/// The folder of the bundles for this kind of machine.
struct BundlePlatform {
  static std::string Name();  // InvalidOperationError for others
};

}  // namespace game
