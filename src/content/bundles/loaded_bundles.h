#pragma once

#include "content/bundles/bundle_catalog.h"

namespace platform {
class AssetBundle;
}

namespace game {

struct LoadedBundle {
  float LastUse;
  Ref<platform::AssetBundle> AssetBundle;
  BundleRef Bundle;
};

/// Holds all open bundles. They stay open until the scene changes.
struct LoadedBundles {
  static bool IsLoaded(const BundleRef& bundle);        // counts as a use
  static LoadedBundle& Touch(const BundleRef& bundle);  // throws KeyNotFoundError
  static Ref<platform::AssetBundle> GetAssetBundle(const BundleRef& bundle) { return Touch(bundle).AssetBundle; }
  static void Register(const BundleRef& bundle, const Ref<platform::AssetBundle>& opened);

  static bool IsPending(const BundleRef& bundle);  // whether a worker is loading the bundle
  static void MarkPending(const BundleRef& bundle);
  static void UnmarkPending(const BundleRef& bundle);

  static std::int64_t TotalSize();  // bytes
  static void ResetStatic();        // closes all bundles, and destroys their assets
};

}  // namespace game
