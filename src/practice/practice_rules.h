#pragma once

#include "menus/results/result_tables.h"

namespace game {

/// An active module, and the share by which its level improves it.
struct PracticeModule {
  EntityId Item = 0;  // id on the market; 0 without a module
  float Bonus = 0;
};

/// A vehicle in a battle, with the values that the garage shows.
struct PracticeVehicle {
  EntityId Hull = 0, Gun = 0, Paint = 0;  // ids on the market
  float Health = 0, Speed = 0;            // speed in m/s
  float Damage = 0, Reload = 0;           // damage of a hit; seconds between two shots
  const char* Sign = "flag";              // icon that appears next to the vehicle when the player marks a wall

  // Modules and their effects. `Protection` is a share from 0 to 1.
  std::vector<UpgradeEntry> Modules;
  float Protection = 0;  // blocked part of each hit
  PracticeModule OfHull, OfWeapon;
};

/// The rules of a battle.
struct PracticeRules {
  int VehicleCount = 0;   // 0: the usual number
  int Round = 1;          // number of battles in a row; not a rule that people have to share
  int Team = 1;           // of the human player: 1 is blue, 2 is red
  double Length = 300;    // seconds
  float Gravity = 9.81f;  // m/s²
  bool HurtsFriends = false, DestroysAtBorder = false, CountsModules = true;
  std::vector<EntityId> Friends = {}, Foes = {};  // players with a fixed side; other players fill the free places
  BattleModeKind Mode = BattleModeKind::Teams;
  int Room = 0;  // number of a room whose members fight alone, each on the side of `Team`; 0: everybody can come

  static int LevelOf(BattleModeKind mode) { return ModeRules::HasSides(mode) ? 1 : 2; }  // needed for the mode

  bool HasSides() const { return ModeRules::HasSides(Mode); }
  bool HasFlags() const { return Mode == BattleModeKind::Flags; }
  bool HasPoints() const { return Mode == BattleModeKind::Points; }
  bool HasOneLife() const { return Mode == BattleModeKind::LastStanding; }
};

}  // namespace game
