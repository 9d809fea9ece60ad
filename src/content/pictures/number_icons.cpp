/*
 * Picks the closest available sprite for a level or number, and leaves the icon alone if there is
 * none to pick.
 */
#include "content/pictures/number_icons.h"

#include "content/pictures/sprite_by_key_image.h"

namespace game {

void ShowLevelIcon(SpriteByKeyImage& icon, int level) {
  // With 5 names, level 7 gives index 4 and level -2 gives 0. An empty list would give `clamp` an
  // upper bound of -1, below the lower one.
  if (!icon.Names.empty()) icon.SetByIndex(std::clamp(level, 0, static_cast<int>(std::ssize(icon.Names)) - 1));
}

void ShowNumberIcon(SpriteByKeyImage& icon, std::int64_t number) {
  const std::string* nearest = nullptr;
  std::uint64_t least = 0;
  for (const std::string& name : icon.Names) {
    std::int64_t named;
    if (!TryParseInt64(name, named)) continue;
    const auto [low, high] = std::minmax(named, number);
    // The unsigned subtraction cannot overflow, even between the lowest and highest number.
    const std::uint64_t distance = static_cast<std::uint64_t>(high) - static_cast<std::uint64_t>(low);
    // On a tie the earlier name stays: for 15, with "10" and "20", "10" is shown.
    if (nearest && distance >= least) continue;
    nearest = &name;
    least = distance;
  }
  if (nearest) icon.SetByName(*nearest);
}

}  // namespace game
