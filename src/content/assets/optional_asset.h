#pragma once

#include "content/assets/asset_request.h"

namespace game {

/// A picture or model that the server names and that the game can do without.
struct OptionalAsset {
  /// As an OwnedAssetRequest does. A name that the catalogue lacks is logged, and gets no answer.
  static void Request(IEntity& owner, const std::string& name, const ClassInfo& answer);
  static bool IsKnown(const std::string& name, const IEntity& owner);  // if not, it is logged
};

/// An answer that has to be a game object: any other asset is logged, and gets none.
struct LoadedPrefabComponent : LoadedAssetComponent {};

}  // namespace game
