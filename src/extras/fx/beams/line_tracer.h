#pragma once

#include "framework/framework.h"
#include "platform/graphics/line_renderer.h"

namespace game {

/// A streak that grows along its z axis and shows an animated texture.
class LineTracerAnimation : public Behaviour {
 public:
  int FrameCount = 4;  // frames on top of each other in the texture; at least one
  int FramesPerSecond = 4;
  Ref<LineRenderer> Line;          // a line with two points
  float StartZ = 0.5f, EndZ = -3;  // metres
  float GrowTime = 0.25f;          // seconds
  FIELDS(Behaviour, FrameCount, FramesPerSecond, Line, StartZ, EndZ, GrowTime)
  float Elapsed = 0;
  int LastFrame = -1;
  bool Grown = false;

  void Start() override;
  void Update() override;

 private:
  float FrameStep() const { return 1 / static_cast<float>(FrameCount); }
};

}  // namespace game
