#pragma once

namespace platform {

struct CameraView;
struct DrawList;

/// Adds what a camera sees: its background, the scene, and the canvases in it.
void AddView(DrawList& list, const CameraView& view);

}  // namespace platform
