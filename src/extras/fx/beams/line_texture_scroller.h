#pragma once

#include "framework/framework.h"
#include "platform/graphics/line_renderer.h"

namespace game {

/// On a line that begins at its object's place: its texture runs towards a moving end.
class LineTextureScroller : public Behaviour {
 public:
  float ScrollRate = 10;    // textures per second
  float RepeatLength = 30;  // metres of one
  FIELDS(Behaviour, ScrollRate, RepeatLength)
  Ref<LineRenderer> Line;
  Vector3 EndPoint;  // in the line's space; written by its owner

  void Awake() override;
  void Update() override;
};

}  // namespace game
