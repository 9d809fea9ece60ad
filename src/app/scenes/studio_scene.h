#pragma once

#include "framework/framework.h"

namespace game {

/// The scene in which developers look at vehicles, make paints for them and take screenshots. It needs neither a server
/// nor the framework.
inline constexpr const char* StudioScene = "Studio";

}  // namespace game
