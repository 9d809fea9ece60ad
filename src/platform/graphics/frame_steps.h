#pragma once

namespace platform {

// The steps of the frame that this folder implements, in order.
void ForgetDraws();  // clears the records of the last frame
void MoveParticles();
void TakePlacedMeshes();  // replaces the meshes of the last frame
void RenderCameras();     // renders enabled cameras by ascending depth

}  // namespace platform
