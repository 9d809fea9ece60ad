#pragma once

#include "framework/framework.h"

namespace game {

class RadialProgressView;

/// A ring on a window: what there was in grey, what has come in green, and a bonus in amber.
struct ProgressRing {
  static constexpr float Size = 72;
  static Ref<RadialProgressView> Add(GameObject& row);
};

}  // namespace game
