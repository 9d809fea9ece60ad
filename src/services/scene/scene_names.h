#pragma once

#include "framework/framework.h"

namespace game {

/// Names the scenes of the game, of fatal errors and of the menu.
inline constexpr std::array<const char*, 3> SceneNames{"Game", "Error", "Menu"};

/// On a root object: keeps the object when the scene changes.
class PersistentObjectMarker : public Behaviour {};

}  // namespace game
