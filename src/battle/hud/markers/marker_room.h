#pragma once

#include <vector>

#include "platform/core/geometry.h"

namespace game {

/// Keeps markers from covering each other: whoever asks first stays where he is.
class MarkerRoom {
 public:
  /// The nearest free place above the wanted one, or below it.
  platform::Rect Take(platform::Rect area, bool upwards);

 private:
  std::vector<platform::Rect> taken;
};

}  // namespace game
