#pragma once

#include "menus/navigation/link_navigation.h"
#include "model/items/item_events.h"
#include "practice/practice_desk.h"

namespace game {

/// What the player owns. All ids are those of the market.
class PracticeStock : public PracticeDesk {
 public:
  static constexpr EntityId Hull = 100, Weapon = 103, HullPaint = 105, WeaponPaint = 107;  // everybody has these
  static constexpr EntityId MediumHull = 101, HeavyHull = 102, SiegeHull = 115, HeavyGun = 104;
  static constexpr EntityId PelletGun = 130, SprayGun = 131, ArcGun = 132, LauncherGun = 133;
  static constexpr EntityId SurgeGun = 139, RepeaterGun = 140;
  static constexpr EntityId Forest = 106, Tracers = 108, DoublePoints = 119, Coins = 192;
  static constexpr EntityId Prism = 117, FirstVehicle = 160;
  static constexpr EntityId Crate = ShortcutPanel::FixedEntityId, OwnedCrate = 209;  // the home screen leads there
  static constexpr int PointsOfLevel = 2000;                                         // of a hull or weapon

  // Once he has it.
  static constexpr EntityId OwnedOf(EntityId item) { return item == Crate ? OwnedCrate : item + 100; }
  static constexpr EntityId MarketOf(EntityId owned) { return owned == OwnedCrate ? Crate : owned - 100; }
  static constexpr EntityId DataOf(EntityId module) { return module + 10; }
  static constexpr EntityId MapId = 600, SlotLevels = 310;
  static constexpr int SlotsOfAKind = 3;

  static PracticeStock& Of(const PracticePlayer& player) { return player.Desk<PracticeStock>(); }
  static std::string ModelOf(EntityId item);  // a word in the names of its prefabs
  /// Upgrades reach from 0 to 1.
  static PracticeVehicle VehicleOf(EntityId hull, EntityId gun, EntityId paint, float hullUpgrades = 0,
                                   float gunUpgrades = 0);

  /// What he gets: of an item that one has once only, its price in coins when he has it.
  virtual RewardItem Give(EntityId item, int count) = 0;
  void Reward(EntityId item, int count) {  // and he is told, also why he gets coins
    const RewardItem got = Give(item, count);
    Client.Send(Make<RewardsReceivedEvent>([&](auto& rewards) {
                  if (got.EntityId != item) rewards.Items.push_back({item, 0});
                  rewards.Items.push_back(got);
                }),
                {&Player.User()});
  }
  virtual void UseUp(EntityId item) = 0;
  virtual EntityId MountedInsteadOf(EntityId item) const = 0;  // of the same kind
  virtual ServerEntity* Owned(EntityId item) const = 0;
  virtual PracticeVehicle Vehicle(bool withModules) const = 0;

 protected:
  using PracticeDesk::PracticeDesk;
};

}  // namespace game
