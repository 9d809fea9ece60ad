#pragma once

#include "framework/component.h"
#include "fx/beams/camera_facing_quad.h"

namespace game {

/// Plays the frames of a sprite sheet, row by row from the top.
class FlipbookQuad : public CameraFacingQuad {
 public:
  int Columns = 1, Rows = 1;
  int FramesPerSecond = 24;
  int FrameCount = 0;  // 0 uses all cells of the sheet
  bool Loop = true;
  FIELDS(CameraFacingQuad, Columns, Rows, FramesPerSecond, FrameCount, Loop)
  int LastFrame = -1;
  float StartTime = 0;  // game time

  void SetMaterial(const Ref<Material>& material);
  void Awake() override;
  void Update() override;
  void UpdateFrame();
};

struct ScaleFactorPair : PlainComponent {
  float First = 1, Second = 1;
  FIELDS(PlainComponent, First, Second)
};

}  // namespace game
