#pragma once

#include "app/practice/practice_desk.h"

namespace game {

/// What the player owns. All ids are those of the market.
class PracticeStock : public PracticeDesk {
 public:
  static constexpr EntityId Hull = 100, Weapon = 103, HullPaint = 105, WeaponPaint = 107;  // everybody has these
  static constexpr EntityId MediumHull = 101, HeavyHull = 102, SiegeHull = 115, HeavyGun = 104;
  static constexpr EntityId Forest = 106, Tracers = 108, Crate = 109, DoublePoints = 119;
  static constexpr int PointsOfLevel = 500;  // of a hull or weapon

  static constexpr EntityId OwnedOf(EntityId item) { return item + 100; }  // once he has it
  static constexpr EntityId MarketOf(EntityId owned) { return owned - 100; }
  static constexpr EntityId DataOf(EntityId module) { return module + 10; }
  static constexpr EntityId MapId = 600, SlotLevels = 310;
  static constexpr int SlotsOfAKind = 3;

  static PracticeStock& Of(const PracticePlayer& player) { return player.Desk<PracticeStock>(); }
  static std::string ModelOf(EntityId item);  // a word in the names of its prefabs
  /// Upgrades reach from 0 to 1.
  static PracticeVehicle VehicleOf(EntityId hull, EntityId gun, EntityId paint, float hullUpgrades = 0,
                                   float gunUpgrades = 0);

  virtual void Give(EntityId item, int count) = 0;             // unless he has the only one
  virtual bool Buy(EntityId item, int count, int price) = 0;   // false: he cannot have or pay it
  virtual EntityId MountedInsteadOf(EntityId item) const = 0;  // of the same kind
  virtual ServerEntity* Owned(EntityId item) const = 0;
  virtual PracticeVehicle Vehicle(bool withModules) const = 0;

 protected:
  using PracticeDesk::PracticeDesk;
};

}  // namespace game
