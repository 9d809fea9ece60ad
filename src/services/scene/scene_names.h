#pragma once

#include "framework/framework.h"

namespace game {

/// The scenes that start-up, errors and the menu name: the game, what is shown after a fatal error, the menu.
inline constexpr std::array<const char*, 3> SceneNames{"Game", "Error", "Menu"};

/// A root object with it lives through every change of the scene.
class PersistentObjectMarker : public Behaviour {};

}  // namespace game
