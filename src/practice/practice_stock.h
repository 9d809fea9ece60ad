#pragma once

#include <set>

#include "menus/navigation/link_navigation.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "practice/practice_desk.h"

namespace game {

/// The items that the player owns. Functions expect ids of the market unless a parameter is called `owned`.
class PracticeStock : public PracticeDesk {
 public:
  static constexpr EntityId Hull = 100, Weapon = 103, HullPaint = 105, WeaponPaint = 107;  // every player has these
  static constexpr EntityId MediumHull = 101, HeavyHull = 102, SiegeHull = 115, HeavyGun = 104;
  static constexpr EntityId PelletGun = 130, SprayGun = 131, ArcGun = 132, LauncherGun = 133;
  static constexpr EntityId SurgeGun = 139, RepeaterGun = 140, SeekerGun = 142, RocketGun = 149;
  static constexpr EntityId Flag = 116, Star = 118;  // sprays
  static constexpr EntityId Forest = 106, Tracers = 108, DoublePoints = 119, Coins = 192;
  static constexpr EntityId Prism = 117, FirstVehicle = 160, Gift = 190, GiftTaken = 191, LargeCrate = 194;
  static constexpr EntityId Crate = ShortcutPanel::FixedEntityId, OwnedCrate = 209;  // the home screen opens this item
  static constexpr int PointsOfLevel = 2000;                                         // of a hull or weapon
  static constexpr int ModulePointsOfCrate = 20;                                     // for each module
  static constexpr int CoinsOfGem = 10;                                              // price of a gem

  // Convert between the id of an item on the market and the id of the player's own item.
  static constexpr EntityId OwnedOf(EntityId item) { return item == Crate ? OwnedCrate : item + 100; }
  static constexpr EntityId MarketOf(EntityId owned) { return owned == OwnedCrate ? Crate : owned - 100; }
  static constexpr EntityId DataOf(EntityId module) { return module + 10; }
  static constexpr EntityId MapId = 600, SlotLevels = 310;
  static constexpr EntityId OfferOfToday = 412, StarterPack = 413, Collection = 414, OfferOfTheWeek = 431;  // for money
  static constexpr int SlotsOfAKind = 3;

  static PracticeStock& Of(const PracticePlayer& player) { return player.Desk<PracticeStock>(); }
  static std::string ModelOf(EntityId item);  // first word in the names of its prefabs
  /// `hullUpgrades` and `gunUpgrades` say how far modules improve the hull and the gun, from 0 to 1.
  static PracticeVehicle VehicleOf(EntityId hull, EntityId gun, EntityId paint, float hullUpgrades = 0,
                                   float gunUpgrades = 0);

  /// Gives the player an item, and returns what the player got. An item that can only be owned once is replaced by its
  /// price in coins if the player has it.
  virtual RewardItem Give(EntityId item, int count) = 0;
  void Reward(EntityId item, int count) {  // gives the item and shows it to the player
    const RewardItem got = Give(item, count);
    TellUser(Make<RewardsReceivedEvent>([&](auto& rewards) {
      if (got.EntityId != item) rewards.Items.push_back({item, 0});
      rewards.Items.push_back(got);
    }));
  }
  virtual void UseUp(EntityId item, int count = 1) = 0;
  virtual void Reduce(EntityId item, int percent) = 0;  // sells the item below its usual price
  virtual void Mount(EntityId item) = 0;  // does nothing if the player doesn't own the item or cannot mount it
  virtual EntityId MountedInsteadOf(EntityId item) const = 0;  // mounted item of the same kind, or 0
  virtual ServerEntity* Owned(EntityId item) const = 0;
  bool IsMounted(EntityId item) const { return Owned(item) && Owned(item)->HasComponentOf<FlaggedMarker>(); }
  PracticeVehicle Vehicle(bool withModules) const;  // the player's vehicle, as a battle uses it

  /// The saved state of all desks that handle the player's items. Components that change are saved separately.
  struct Belongings {
    std::map<EntityId, bool> Items;  // true if the item is mounted; modules are mounted by their slots
    EntityId Vehicle = FirstVehicle;
    std::map<EntityId, std::set<EntityId>> Parts;  // mounted items of the vehicles that are not in use
    std::map<EntityId, std::string> Names;         // names that the player has given to vehicles
    std::int32_t BoughtVehicles = 0;
    bool HasGift = false;
    RECORD(Items, Vehicle, Parts, Names, BoughtVehicles, HasGift)
  };

 protected:
  using PracticeDesk::PracticeDesk;

 private:
  float Upgraded(EntityId part) const;  // how far the mounted modules improve the part, from 0 to 1
};

}  // namespace game
