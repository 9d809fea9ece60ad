#include "platform/picture/canvas_picture.h"

namespace platform {

void AddCanvases(DrawList& list, const CameraView& view) {}
void AddOverlays(DrawList& list) {}

}  // namespace platform
