#pragma once

#include "content/sprite_by_key_image.h"

namespace game {

/// Shows the sprite of a level, or the nearest that there is: levels come from the server.
inline void ShowLevelIcon(SpriteByKeyImage& icon, int level) {
  if (!icon.Names.empty()) icon.SetByIndex(std::clamp(level, 0, static_cast<int>(std::ssize(icon.Names)) - 1));
}

}  // namespace game
