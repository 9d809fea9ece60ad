/*
 * Plays a weapon's sound source while its entity has both the sound and the firing state. Gaining
 * the firing state starts the source and losing it stops the source.
 */
#include "audio/weapons/trigger_sound.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/weapons/firing/trigger_state.h"
#include "framework/system.h"
#include "model/groups.h"

namespace game {

REGISTER(HeldTriggerSound);

namespace {

class HolderSoundSystem : public EntityLookup {
 public:
  struct FiringNode : Node {
    Has<HeldTriggerSound> Sound;
    Has<TriggerFiringState> Fires;
  };

  HolderSoundSystem() {
    On<&HolderSoundSystem::PlaySound>();
    On<&HolderSoundSystem::PlaySoundAgain>();
    On<&HolderSoundSystem::StopSound>();
  }
  void PlaySound(ComponentAddedEvent&, FiringNode& weapon) { weapon.Sound->Source->Play(); }
  /// Starts the sound when the vehicle appears, because it was silent until then.
  void PlaySoundAgain(ComponentAddedEvent& event, NodeWith<PartsShownMarker>&,
                      Each<Joined<VehicleGroupComponent, FiringNode>> weapon) {
    // The join takes in only weapons that have `TriggerFiringState` at this moment, so a vehicle
    // that appears with its trigger released stays silent.
    PlaySound(event, *weapon);
  }
  void StopSound(ComponentRemovedEvent&, FiringNode& weapon) { weapon.Sound->Source->Stop(); }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, HolderSoundSystem);

}  // namespace game
