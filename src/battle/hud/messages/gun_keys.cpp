/*
 * Switches the tilt and sight lines of the key list on or off when the list's component is added.
 * Both handlers ask the same question: does the same vehicle have a gun with the settings that the
 * line is about?
 */
#include "battle/hud/messages/gun_keys.h"

#include "battle/hud/hud_nodes.h"
#include "battle/weapons/sight.h"
#include "battle/weapons/weapon_settings.h"
#include "framework/system.h"

namespace game {
namespace {

class GunKeysSystem : public EntityLookup {
 public:
  using ListNode = NodeWith<GunKeys>;
  template <class Settings>
  using Guns = OfSameVehicle<NodeList<NodeWith<Settings>>>;

  GunKeysSystem() {
    On<&GunKeysSystem::ShowTilt>();
    On<&GunKeysSystem::ShowSight>();
  }

  void ShowTilt(ComponentAddedEvent&, ListNode& list, All<HudNodes::OwnVehicle>, Guns<ElevationDrive> guns) {
    list.Its->Tilt->SetActive(!guns.empty());
  }
  void ShowSight(ComponentAddedEvent&, ListNode& list, All<HudNodes::OwnVehicle>, Guns<SightSettings> guns) {
    list.Its->Sight->SetActive(!guns.empty());
  }
};

}  // namespace

INSTALL("HudInstaller.RegisterSystems", 500, GunKeysSystem);

}  // namespace game
