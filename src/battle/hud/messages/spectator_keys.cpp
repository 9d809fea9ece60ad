/*
 * Shows either the key lines for drivers or those for spectators, depending on whether an entity
 * with DriveInputComponent exists.
 */
#include "battle/hud/messages/spectator_keys.h"

#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"

namespace game {
namespace {

class SpectatorKeysSystem : public EntityLookup {
 public:
  SpectatorKeysSystem() { On<&SpectatorKeysSystem::Choose>(); }

  // Runs when the list is added and not again when a driver comes or goes later. The optional
  // lookup lets it run without a driver.
  void Choose(ComponentAddedEvent&, NodeWith<SpectatorKeys>& list,
              All<Optional<NodeWith<DriveInputComponent>>> driver) {
    list.Its->ForDrivers->SetActive(static_cast<bool>(driver));
    list.Its->ForSpectators->SetActive(!driver);
  }
};

}  // namespace

INSTALL("HudInstaller.RegisterSystems", 500, SpectatorKeysSystem);

}  // namespace game
