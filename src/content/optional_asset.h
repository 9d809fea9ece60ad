#pragma once

#include "framework/framework.h"

namespace game {

class IEntity;

/// A picture or model that the server names and that the game can do without.
struct OptionalAsset {
  /// As an OwnedAssetRequest does. A name that the catalogue lacks is logged, and gets no answer.
  static void Request(IEntity& owner, const std::string& name, const ClassInfo& answer);
};

}  // namespace game
