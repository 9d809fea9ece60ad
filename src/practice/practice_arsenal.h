#pragma once

#include "net/sharing/commands.h"

namespace game {

/// Describes how a gun from the market shoots in a battle.
struct PracticeGun {
  EntityId Item = 0;
  std::uint8_t Kind = 0;                               // number of the weapon kind
  const char* Turret = "";                             // name of the turret's prefab
  std::vector<ComponentPointer> (*Parts)() = nullptr;  // creates the components for aiming and firing
  float Near = 25;                                     // metres; bots stop at this distance from their target
  int Pellets = 1;                                     // per shot; they share the gun's damage
  int Shells = 1;                                      // per magazine
  float ShellPause = 0;                                // seconds between two shells of a magazine

  static const PracticeGun& Of(EntityId item);
  /// Returns the gun of a bot. Neighbouring places have different guns. At higher levels, more kinds are used.
  static const PracticeGun& ForOther(int place, int level);

  bool HasCharge() const;    // whether shots use up a charge that fills again
  bool HasMagazine() const;  // whether the gun fires shells from a magazine
};

}  // namespace game
