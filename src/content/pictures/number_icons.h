#pragma once

#include <cstdint>

namespace game {

class SpriteByKeyImage;

// Levels and numbers come from the server: where there is no picture for one, the nearest is shown.
void ShowLevelIcon(SpriteByKeyImage& icon, int level);             // levels count from 0, in the order of the names
void ShowNumberIcon(SpriteByKeyImage& icon, std::int64_t number);  // the sprite named like the number

}  // namespace game
