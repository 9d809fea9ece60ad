/*
 * Plays a strip of pictures on a line by shifting its texture, while the line's first point moves
 * from StartZ to EndZ.
 */
#include "extras/fx/beams/line_tracer.h"

#include "platform/graphics/material.h"

namespace game {

REGISTER(LineTracerAnimation);

void LineTracerAnimation::Start() {
  Elapsed = 0;
  LastFrame = -1;
  Grown = false;
  Line->Material()->SetMainTextureScale({1, FrameStep()});
}

void LineTracerAnimation::Update() {
  Elapsed += Time::DeltaTime();
  if (FrameCount < 1) throw DivideByZeroError("a tracer needs at least one picture");
  // With 4 pictures at 4 per second, 0.4 s gives 1.6, rounded to picture 2 and so offset 0.5.
  const int frame = Mathf::RoundToInt(static_cast<float>(FramesPerSecond) * Elapsed) % FrameCount;
  if (frame != LastFrame) {
    Line->Material()->SetMainTextureOffset({0, static_cast<float>(frame) * FrameStep()});
    LastFrame = frame;
  }
  if (Elapsed <= GrowTime) {
    Line->SetPositions({{0, 0, Mathf::Lerp(StartZ, EndZ, Elapsed / GrowTime)}, {0, 0, StartZ}});
  } else if (!std::exchange(Grown, true)) {
    Line->SetPositions({{0, 0, EndZ}, {0, 0, StartZ}});
  }
}

}  // namespace game
