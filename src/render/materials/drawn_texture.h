#pragma once

#include "framework/framework.h"
#include "platform/graphics/texture.h"

namespace game {

/// A picture from a formula: the colour at each place, both from 0 to 1, from below.
Ref<Texture2D> DrawnTexture(int width, int height, const std::function<Color(float x, float y)>& colorAt);

}  // namespace game
