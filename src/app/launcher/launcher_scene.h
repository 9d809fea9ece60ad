#pragma once

namespace game {

/// The first scene of the program.
inline constexpr const char* LauncherScene = "Launcher";

}  // namespace game
