/*
 * Copies the configured limits of the bundle cache to WebCache, and keeps a flag for preloading.
 */
#include "net/downloads/bundle_cache_settings.h"

#include "platform/machine/web_cache.h"
#include "services/config/config_repository.h"

namespace game {

bool& BundleCacheSettings::PreloadEnabled() {
  static PerRun<bool> isEnabled;
  return isEnabled;
}

void BundleCacheSettings::Apply() {
  // Without this config, the previous values stay in force.
  if (!ConfigProvider->HasConfig(ConfigPaths::BundleCache)) return;
  const auto settings = ConfigProvider->GetConfig(ConfigPaths::BundleCache)->GetObjectOf<BundleCacheConfig>();
  PreloadEnabled() = settings->Preload;
  WebCache::MaximumSize() = settings->MaximumDiskSpace;
  WebCache::ExpirationDelay() = settings->ExpirationDelay;
  // Comes last, so that the new limits already apply.
  WebCache::Trim();
}

}  // namespace game
