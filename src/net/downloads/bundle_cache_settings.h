#pragma once

#include "framework/injected.h"
#include "framework/needs/config.h"

namespace game {

/// The part of the configuration about downloads that are stored on disk.
struct BundleCacheConfig : Described {
  bool Preload = false;
  std::int64_t MaximumDiskSpace = std::int64_t{4} << 30;  // bytes
  std::int32_t ExpirationDelay = 150 * 24 * 60 * 60;      // seconds since the last use of a file
  FIELDS(Described, Preload, MaximumDiskSpace, ExpirationDelay)
};

/// Decides whether bundles are downloaded before they are needed, and how large the cache of other downloads can get.
struct BundleCacheSettings {
  static bool& PreloadEnabled();  // false until the settings are applied
  static void Apply();

  static inline Injected<IConfigProvider> ConfigProvider;
};

}  // namespace game
