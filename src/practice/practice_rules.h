#pragma once

#include "menus/results/result_tables.h"
#include "platform/core/per_run.h"

namespace game {

/// An active module: by how much its level raises it, as a share.
struct PracticeModule {
  EntityId Item = 0;  // on the market; 0 for none
  float Bonus = 0;
};

/// What somebody drives in a battle, with the numbers that the garage shows.
struct PracticeVehicle {
  EntityId Hull = 0, Gun = 0, Paint = 0;  // on the market
  float Health = 0, Speed = 0;            // m/s
  float Damage = 0, Reload = 0;           // of a hit; seconds

  // Of modules: shares
  std::vector<UpgradeEntry> Modules;
  float Protection = 0;  // of each hit
  PracticeModule OfHull, OfWeapon;
};

/// What a battle is fought by.
struct PracticeRules {
  int VehicleCount = 0;   // 0: as many as usual
  int Team = 1;           // of the person: 1 is blue, 2 is red
  double Length = 300;    // seconds
  float Gravity = 9.81f;  // m/s²
  bool HurtsFriends = false, DestroysAtBorder = false, CountsModules = true;
  std::vector<EntityId> Friends = {}, Foes = {};  // other players who have their side; the free places go to others
  BattleModeKind Mode = BattleModeKind::Teams;

  bool HasSides() const { return ModeRules::HasSides(Mode); }
  bool HasFlags() const { return Mode == BattleModeKind::Flags; }
  bool HasPoints() const { return Mode == BattleModeKind::Points; }
  bool HasOneLife() const { return Mode == BattleModeKind::LastStanding; }
};

/// Some rewards come anew each day.
struct PracticeDay {
  static constexpr double Length = 24 * 3600;  // seconds
  static double& Start() {                     // what the calendar showed when the server's clock stood at 0
    static PerRun<double> start = 0;
    return start;
  }
  static int Of(double now) { return static_cast<int>((Start() + now) / Length); }
  static double Until(int day, double now) { return day * Length - Start() - now + 1; }  // surely on that day
};

}  // namespace game
