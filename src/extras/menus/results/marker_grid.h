#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On the user: fills the object `ParentName` with markers, so that a developer can compare the colours.
struct MarkerGridTestComponent : PlainComponent, SharedMarker {
  static constexpr std::string_view ParentName = "MarkerGrid";
};

}  // namespace game
