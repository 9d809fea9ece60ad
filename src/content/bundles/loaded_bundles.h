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

/// All bundles that are open. They stay open until the scene changes.
struct LoadedBundles {
  static bool IsLoaded(const BundleRef& bundle);        // counts as a use
  static LoadedBundle& Touch(const BundleRef& bundle);  // KeyNotFoundError
  static Ref<platform::AssetBundle> GetAssetBundle(const BundleRef& bundle) { return Touch(bundle).AssetBundle; }
  static void Register(const BundleRef& bundle, const Ref<platform::AssetBundle>& opened);

  static bool IsPending(const BundleRef& bundle);  // some worker has it
  static void MarkPending(const BundleRef& bundle);
  static void UnmarkPending(const BundleRef& bundle);

  static std::int64_t TotalSize();  // bytes
  static void ResetStatic();        // closes them, and destroys all that came from them
};

}  // namespace game
