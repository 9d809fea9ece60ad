#include "battle/hud/markers/marker_room.h"

#include <algorithm>

#include "framework/framework.h"

namespace game {

Rect MarkerRoom::Take(Rect area, bool upwards) {
  constexpr float gap = 2;
  const auto covers = [&](const Rect& other) { return other.Overlaps(area); };
  for (auto other = taken.begin(); (other = std::ranges::find_if(taken, covers)) != taken.end();)
    area.Y = upwards ? other->YMax() + gap : other->Y - gap - area.Height;
  taken.push_back(area);
  return area;
}

}  // namespace game
