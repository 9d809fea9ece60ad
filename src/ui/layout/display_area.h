/*
 * Holds a rectangle, a boxed value, a number and two flags, and can join them into one line of
 * text.
 */
#pragma once

#include "framework/framework.h"
#include "platform/core/boxed.h"

namespace game {

struct DisplayAreaRecord {
  Rect Area;
  Boxed Subject;
  std::int32_t Number = 0;
  bool IsShown = false, IsMarked = false;

  std::string ToText() const { return FormatText("{0} {1} {2} {3} {4}", Area, Subject, Number, IsShown, IsMarked); }
};

}  // namespace game
