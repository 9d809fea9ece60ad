#pragma once

#include "framework/injected.h"
#include "framework/needs/config.h"

namespace game {

/// What the configuration says about downloads that are kept.
struct BundleCacheConfig : Described {
  bool Preload = false;
  std::int64_t MaximumDiskSpace = std::int64_t{4} << 30;  // bytes
  std::int32_t ExpirationDelay = 150 * 24 * 60 * 60;      // seconds since a file was used last
  FIELDS(Described, Preload, MaximumDiskSpace, ExpirationDelay)
};

/// Whether bundles are fetched before anybody asks for them, and how much the cache of other downloads may hold.
struct BundleCacheSettings {
  static bool& PreloadEnabled();  // off until the settings are applied
  static void Apply();

  static inline Injected<IConfigProvider> ConfigProvider;
};

}  // namespace game
