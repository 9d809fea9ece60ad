/*
 * Plays the sound of a weapon while it has a `TriggerFiringState`. The source starts when that
 * state joins the sound settings and stops when either is removed, so a looping source lasts as
 * long as the firing.
 */
#include "fx/weapons/trigger_sound.h"

#include "battle/weapons/firing/trigger_state.h"
#include "framework/system.h"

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
    On<&HolderSoundSystem::StopSound>();
  }
  void PlaySound(ComponentAddedEvent&, FiringNode& weapon) { weapon.Sound->Source->Play(); }
  void StopSound(ComponentRemovedEvent&, FiringNode& weapon) { weapon.Sound->Source->Stop(); }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, HolderSoundSystem);

}  // namespace game
