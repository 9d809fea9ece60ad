#pragma once

namespace game {

/// Heights of the game's vehicles, in metres. The turret stands on the hull.
struct VehicleHeights {
  static constexpr float LowestHull = 1.6f, HighestHull = 2.1f;
  static constexpr float HighestTurret = 1.15f;
  static constexpr float HighestRoof = HighestHull + HighestTurret;
  static constexpr float HighestMuzzle = HighestHull + 0.5f;
};

}  // namespace game
