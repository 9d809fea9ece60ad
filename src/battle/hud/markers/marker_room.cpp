/*
 * Finds a free place for a marker by pushing its rectangle in one direction past the places
 * already taken.
 */
#include "battle/hud/markers/marker_room.h"

#include <algorithm>

#include "framework/framework.h"

namespace game {

Rect MarkerRoom::Free(Rect area, bool upwards) const {
  constexpr float gap = 2;
  const auto covers = [&](const Rect& other) { return other.Overlaps(area); };
  // The search starts over after a move, because the new place can overlap an area that was
  // checked before.
  for (auto other = taken.begin(); (other = std::ranges::find_if(taken, covers)) != taken.end();)
    area.Y = upwards ? other->YMax() + gap : other->Y - gap - area.Height;
  return area;
}

Rect MarkerRoom::Take(Rect area, bool upwards) { return taken.emplace_back(Free(area, upwards)); }

std::optional<Rect> MarkerRoom::TakeAbove(const Rect& area, float farthest) {
  const Rect free = Free(area, true);
  if (free.Y - area.Y > farthest) return {};
  return taken.emplace_back(free);
}

}  // namespace game
