#pragma once

#include "framework/framework.h"
#include "platform/graphics/texture.h"

namespace game {

/// Creates a picture from a formula. `colorAt` gets positions from 0 to 1, counted from the bottom left.
Ref<Texture2D> DrawnTexture(int width, int height, const std::function<Color(float x, float y)>& colorAt);

}  // namespace game
