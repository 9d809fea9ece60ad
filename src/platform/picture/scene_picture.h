#pragma once

namespace platform {

struct CameraView;
struct DrawList;

/// Adds what a camera sees: its background, and the world with the canvases in it.
void AddView(DrawList& list, const CameraView& view);

}  // namespace platform
