#pragma once

#include "platform/core/ref.h"
#include "platform/picture/draw_list.h"

namespace platform {

class RenderTexture;

/// What the screen shows at this moment: the cameras by their depth, and the canvases in front of them.
DrawList ScreenList();
Picture ScreenPicture(int width, int height);  // opaque, of any size; the layout is that of the screen

/// What was drawn into a render texture last; with fewer pixels, each in the place of so many in a row.
Picture TargetPicture(const RenderTexture& target, int parts = 1);

}  // namespace platform
