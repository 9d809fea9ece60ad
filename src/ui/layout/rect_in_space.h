#pragma once

#include "framework/framework.h"
#include "platform/core/geometry.h"

namespace platform {
class RectTransform;
}

namespace game {

struct RectInSpace {
  static Rect RectIn(const Ref<RectTransform>& rect, const Ref<Transform>& reference);  // zero if `reference` is null
};

}  // namespace game
