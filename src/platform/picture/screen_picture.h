#pragma once

#include "platform/core/ref.h"
#include "platform/picture/draw_list.h"

namespace platform {

class RenderTexture;

/// Returns the current content of the screen: the cameras by their depth, and the canvases in front of them.
DrawList ScreenList();
Picture ScreenPicture(int width, int height);  // opaque, of any size; the layout is that of the screen

/// Returns the last content of a render texture. Width and height are divided by `parts`.
Picture TargetPicture(const RenderTexture& target, int parts = 1);

}  // namespace platform
