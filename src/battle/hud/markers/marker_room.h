#pragma once

#include <optional>
#include <vector>

#include "platform/core/geometry.h"

namespace game {

/// Keeps markers from covering each other: whoever asks first stays where he is.
class MarkerRoom {
 public:
  void Block(const platform::Rect& area) { taken.push_back(area); }
  /// The nearest free place above the wanted one, or below it.
  platform::Rect Take(platform::Rect area, bool upwards);
  /// The same, upwards; none when it is farther away than that.
  std::optional<platform::Rect> TakeAbove(const platform::Rect& area, float farthest);

 private:
  platform::Rect Free(platform::Rect area, bool upwards) const;
  std::vector<platform::Rect> taken;
};

}  // namespace game
