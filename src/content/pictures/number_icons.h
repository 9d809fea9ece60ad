#pragma once

#include <cstdint>

namespace game {

class SpriteByKeyImage;

// Levels and numbers come from the server. If a number has no picture, the nearest number with a picture is shown.
void ShowLevelIcon(SpriteByKeyImage& icon, int level);             // levels start at 0, in the order of `Names`
void ShowNumberIcon(SpriteByKeyImage& icon, std::int64_t number);  // shows the sprite whose name is the number

}  // namespace game
