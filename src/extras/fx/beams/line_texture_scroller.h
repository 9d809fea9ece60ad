#pragma once

#include "framework/framework.h"
#include "platform/graphics/line_renderer.h"

namespace game {

/// On a line that starts at its object: scrolls its texture towards a moving end point.
class LineTextureScroller : public Behaviour {
 public:
  float ScrollRate = 10;    // textures per second
  float RepeatLength = 30;  // metres that one texture covers
  FIELDS(Behaviour, ScrollRate, RepeatLength)
  Ref<LineRenderer> Line;
  Vector3 EndPoint;  // in the line's local space; set by its owner

  void Awake() override;
  void Update() override;
};

}  // namespace game
