#pragma once

#include <optional>
#include <vector>

#include "platform/core/geometry.h"

namespace game {

/// Keeps markers from covering each other: the first marker to take a place keeps it.
class MarkerRoom {
 public:
  void Block(const platform::Rect& area) { taken.push_back(area); }
  /// Takes the nearest free place above or below the given area, and returns it.
  platform::Rect Take(platform::Rect area, bool upwards);
  /// Takes the nearest free place above the given area. Returns no value if it is farther away than `farthest`.
  std::optional<platform::Rect> TakeAbove(const platform::Rect& area, float farthest);

 private:
  platform::Rect Free(platform::Rect area, bool upwards) const;
  std::vector<platform::Rect> taken;
};

}  // namespace game
