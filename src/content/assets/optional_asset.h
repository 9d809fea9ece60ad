#pragma once

#include "content/assets/asset_request.h"

namespace game {

/// Requests pictures and models that the server names but the game can do without.
struct OptionalAsset {
  /// Requests an asset like OwnedAssetRequest. If the catalogue lacks the name, a warning is logged and the owner gets
  /// no answer.
  static void Request(IEntity& owner, const std::string& name, const ClassInfo& answer);
  static bool IsKnown(const std::string& name, const IEntity& owner);  // logs a warning for an unknown name
};

/// Receives a game object. If the asset is anything else, a warning is logged and the owner gets no answer.
struct LoadedPrefabComponent : LoadedAssetComponent {};

}  // namespace game
