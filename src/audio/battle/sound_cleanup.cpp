/*
 * Keeps sounds alive for a while after their vehicle or weapon has gone. Each handler takes its
 * sources from the entity's sound component, and the two helpers at the end unparent them and
 * schedule their destruction. SoundCleanupSettings::Delay is the minimum lifetime; a longer clip
 * or the fade of an engine extends it.
 */
#include "audio/battle/sound_cleanup.h"

#include "audio/vehicle/contact_sounds.h"
#include "audio/vehicle/engine_sound.h"
#include "audio/vehicle/engine_sound_driver.h"
#include "audio/vehicle/turret_sound.h"
#include "audio/weapons/charging_sounds.h"
#include "audio/weapons/positioned_loop.h"
#include "audio/weapons/weapon_sounds.h"
#include "framework/system.h"

namespace game {

REGISTER(SoundCleanupSettings);

namespace {

/// Lets the sounds of removed vehicles and weapons play to their ends.
class SoundCleanupSystem : public EntityLookup {
 public:
  struct SettingsNode : Node {
    Has<SoundCleanupSettings> Cleanup;
    float Delay() const { return Cleanup->Delay; }
  };
  template <class Sound>
  struct SoundNode : Node {
    Has<Sound> Sounds;
  };
  struct SoundSetNode : SoundNode<SoundSetState> {};
  using Settings = All<SettingsNode>;

  SoundCleanupSystem() {
    On<&SoundCleanupSystem::EndTurret>();
    On<&SoundCleanupSystem::EndSoundSet>();
    On<&SoundCleanupSystem::EndQuartet>();
    On<&SoundCleanupSystem::EndLoop>();
    On<&SoundCleanupSystem::EndImpact>();
    On<&SoundCleanupSystem::EndEngine>();
  }

  void EndTurret(ComponentRemovedEvent&, SoundNode<TurretSoundState>& weapon, Settings settings) {
    DetachAndDestroy(weapon.Sounds->StopSource, settings->Delay());
  }
  void EndSoundSet(ComponentRemovedEvent&, SoundSetNode& weapon, Settings settings) {
    DetachAndDestroy(weapon.Sounds->Current, settings->Delay());
  }
  // Reacts to SoundsReleasedEvent and not to the removal of the component, unlike the other
  // handlers here.
  void EndQuartet(SoundsReleasedEvent&, SoundNode<QuartetSoundComponent>& weapon, Settings settings) {
    const QuartetSoundComponent& sounds = *weapon.Sounds;
    for (const Ref<AudioSource>& source : {sounds.Source1, sounds.Source2, sounds.Source3, sounds.Source4}) {
      DetachAndDestroy(source, settings->Delay());
    }
  }
  // The length of the clip plays no part for this player: it is destroyed after the configured
  // delay alone.
  void EndLoop(ComponentRemovedEvent&, SoundNode<PositionedLoopSound>& weapon, Settings settings) {
    DetachAndDestroyAfter(weapon.Sounds->Player, settings->Delay());
  }
  void EndImpact(ComponentRemovedEvent&, SoundNode<VehicleSoundPlayers>& vehicle, Settings settings) {
    DetachAndDestroyAfter(vehicle.Sounds->Impact, settings->Delay());
  }
  void EndEngine(ComponentRemovedEvent&, SoundNode<EngineSoundComponent>& vehicle, Settings settings) {
    const Ref<EngineSoundDriver>& driver = vehicle.Sounds->Driver;
    if (!driver) return;
    driver->BeginStop();
    // The object must outlive the fade that BeginStop begins. With a delay of 1 s and a
    // FadeOutTime of 2.5 s, it stays for 2.5 s.
    DetachAndDestroyAfter(driver, std::max(settings->Delay(), driver->FadeOutTime));
  }

 private:
  static void DetachAndDestroy(const Ref<AudioSource>& source, float minDelay) {
    // The extra half second keeps the end of the clip from being cut. With a minimum of 1 s, a
    // clip of 3 s gets 3.5 s, and one of 0.2 s gets 1 s.
    if (source) DetachAndDestroyAfter(source, std::max(minDelay, source->Clip->Length + 0.5f));
  }
  static void DetachAndDestroyAfter(const Ref<Component>& sound, float delay) {
    if (!sound) return;
    // Without a parent, the sound is no longer destroyed together with the object it was attached
    // to.
    sound->GetTransform()->SetParent({});
    Object::Destroy(sound->GetGameObject(), delay);
  }
};

}  // namespace

INSTALL("AudioInstaller.Install", 500, SoundCleanupSystem);

}  // namespace game
