#pragma once

#include "framework/injected.h"
#include "framework/needs/config.h"

namespace game {

/// Whether bundles are fetched before anybody asks for them.
struct BundleCacheSettings {
  static bool& PreloadEnabled();  // off until the settings are applied
  static void Apply();

  static inline Injected<IConfigProvider> ConfigProvider;
};

}  // namespace game
