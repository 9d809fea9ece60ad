// Packs the bundles of a content folder: `pack_bundles content`.

#include <cstdio>

#include "content/bundles/bundle_packer.h"
#include "content/bundles/bundle_urls.h"

// Exits with 0 after writing, with 2 for a wrong number of arguments, and with 1 if packing throws
// a standard exception.
int main(int argc, char** argv) {
  // The comma drops the result of `fprintf` and returns the 2.
  if (argc != 2) return std::fprintf(stderr, "usage: pack_bundles CONTENT_FOLDER\n"), 2;
  const std::filesystem::path content = argv[1];
  try {
    game::BundlePacker packer;
    packer.AddAll(content / "bundles");
    packer.Write(content / "packed" / game::BundlePlatform::Name(), content / game::BundleUrls::CatalogueFile);
    return 0;
  } catch (const std::exception& error) {
    return std::fprintf(stderr, "pack_bundles: %s\n", error.what()), 1;
  }
}
