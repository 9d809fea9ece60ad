/*
 * Decides whether the line about raising and lowering the gun is visible in the list of keys. The
 * decision falls when the list gets its component, from the guns of the local player's vehicle.
 */
#include "battle/hud/messages/tilt_keys.h"

#include "battle/hud/hud_nodes.h"
#include "battle/weapons/weapon_settings.h"
#include "framework/system.h"

namespace game {
namespace {

class TiltKeysSystem : public EntityLookup {
 public:
  using ListNode = NodeWith<TiltKeys>;
  using GunNode = NodeWith<ElevationDrive>;

  TiltKeysSystem() { On<&TiltKeysSystem::Show>(); }

  // One gun with an ElevationDrive is enough to show the line. An empty list is a normal case and
  // hides it.
  void Show(ComponentAddedEvent&, ListNode& list, All<HudNodes::OwnVehicle>, OfSameVehicle<NodeList<GunNode>> guns) {
    list.Its->Line->SetActive(!guns.empty());
  }
};

}  // namespace

INSTALL("HudInstaller.RegisterSystems", 500, TiltKeysSystem);

}  // namespace game
