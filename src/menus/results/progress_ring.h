#pragma once

#include "framework/framework.h"

namespace game {

class RadialProgressView;

/// Builds a ring for points: earlier points are grey, new points green, and bonus points amber.
struct ProgressRing {
  static constexpr float Size = 72;
  static Ref<RadialProgressView> Add(GameObject& row);
};

}  // namespace game
