#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// The texts of an item on the market.
struct ItemTextComponent : PlainComponent, SharedMarker {
  std::string Name, Description;
  FIELDS(PlainComponent, Name, Description)
};

}  // namespace game
