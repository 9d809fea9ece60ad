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

  TiltKeysSystem() {
    On<&TiltKeysSystem::Show>();
    On<&TiltKeysSystem::ShowForSpectator>();
  }

  void Show(ComponentAddedEvent&, ListNode& list, All<HudNodes::OwnVehicle>, OfSameVehicle<NodeList<GunNode>> guns) {
    list.Its->Line->SetActive(!guns.empty());
  }
  void ShowForSpectator(ComponentAddedEvent&, NodeWith<SpectatorKeys>& list,
                        All<Optional<NodeWith<DriveInputComponent>>> driver) {
    list.Its->ForDrivers->SetActive(static_cast<bool>(driver));
    list.Its->ForSpectators->SetActive(!driver);
  }
};

}  // namespace

INSTALL("HudInstaller.RegisterSystems", 500, TiltKeysSystem);

}  // namespace game
