/*
 * Copies the preload switch from the configuration into a flag; if that configuration does not
 * exist, the flag keeps its value.
 */
#include "content/bundle_cache_settings.h"

#include "services/config/config_repository.h"

namespace game {

bool& BundleCacheSettings::PreloadEnabled() {
  static PerRun<bool> isEnabled;
  return isEnabled;
}

void BundleCacheSettings::Apply() {
  if (!ConfigProvider->HasConfig(ConfigPaths::BundleCache)) return;
  PreloadEnabled() = ParseBool(ConfigProvider->GetConfig(ConfigPaths::BundleCache)->GetString("preload"));
}

}  // namespace game
