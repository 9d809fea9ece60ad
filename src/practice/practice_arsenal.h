#pragma once

#include "net/sharing/commands.h"

namespace game {

/// How a gun of the market shoots in a battle.
struct PracticeGun {
  EntityId Item = 0;
  std::uint8_t Kind = 0;                               // of its weapon
  const char* Turret = "";                             // its prefab
  std::vector<ComponentPointer> (*Parts)() = nullptr;  // how it aims, and when it fires
  float Near = 25;                                     // metres: so close do bots go
  int Pellets = 1;                                     // of a shot; each has its share of the damage
  int Shells = 1;                                      // of a magazine
  float ShellPause = 0;                                // seconds between them; then it loads

  static const PracticeGun& Of(EntityId item);
  /// The higher the level, the more kinds there are. All places of a side have different ones.
  static const PracticeGun& ForOther(int place, int level);

  bool HasCharge() const;    // shoots until that is used up
  bool HasMagazine() const;  // shells wait in it
};

}  // namespace game
