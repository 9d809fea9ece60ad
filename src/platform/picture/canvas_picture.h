#pragma once

namespace platform {

struct CameraView;
struct DrawList;

/// Adds the canvases that a camera sees: its own, and those in the world.
void AddCanvases(DrawList& list, const CameraView& view);

/// Adds the canvases on the screen, in front of all cameras.
void AddOverlays(DrawList& list);

}  // namespace platform
