#pragma once

namespace platform {

// The steps of the frame that this folder owns, in their order.
void ForgetDraws();  // the records of the last frame
void MoveParticles();
void TakePlacedMeshes();  // those of the frame before go
void RenderCameras();     // the enabled ones, by ascending depth

}  // namespace platform
