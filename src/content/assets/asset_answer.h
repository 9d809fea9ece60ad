#pragma once

#include "framework/framework.h"

namespace platform {
class AssetBundle;
}  // namespace platform

namespace game {

class AssetMemoryCache;
class IEntity;
struct AssetEntry;
struct BundleLoadComponent;

/// Answers requests for assets.
struct AssetAnswer {
  static void Give(IEntity& request, const std::string& key, const Ref<Object>& asset);
  /// Returns false if the asset is not in the memory cache.
  static bool GiveFromMemory(IEntity& request, const AssetEntry& asset, AssetMemoryCache& memory);
  /// Returns the loaded bundle that contains the asset. Throws InvalidOperationError if it is not loaded.
  static Ref<platform::AssetBundle> BundleOf(const AssetEntry& asset, const BundleLoadComponent& load);
};

}  // namespace game
