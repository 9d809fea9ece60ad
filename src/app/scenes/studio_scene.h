#pragma once

#include "framework/framework.h"

namespace game {

/// The scene in which developers look at vehicles, create paints, and take screenshots. Works without a server and
/// without the framework.
inline constexpr const char* StudioScene = "Studio";

}  // namespace game
