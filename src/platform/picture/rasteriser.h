#pragma once

#include "platform/picture/draw_list.h"

namespace platform {

/// Draws a list into a new picture, which is transparent before.
Picture Rasterise(const DrawList& list, int width, int height);

}  // namespace platform
