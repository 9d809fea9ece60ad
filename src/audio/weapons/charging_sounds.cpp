/*
 * Plays the sounds of a charging weapon as it passes through its firing states. Build creates the
 * sources, aligns the charge clip with the charge time and stores a delay and a start time for
 * each source in SoundSetState. The state handlers then hand a source to SoundSet::SwitchTo, which
 * stops the current one before it starts the next. The tail is an exception: it plays beside the
 * shot and is not tracked as Current.
 */
#include "audio/weapons/charging_sounds.h"

#include "audio/mixing/volume_fades.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/fire_states.h"
#include "battle/weapons/firing/scattered_shots.h"
#include "battle/weapons/weapon_settings.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/weapon_state.h"

namespace game {

REGISTER(SoundSetSettings);

void SoundSet::SwitchTo(const Ref<AudioSource>& source, SoundSetState& state) {
  StopCurrent(state);
  // With null the method only stops the old source. Current still refers to it, which matters to
  // the comparison in PlayChargeOnce.
  if (!source) return;
  state.Current = source;
  PlayEntry(source, state);
}
void SoundSet::PlayEntry(const Ref<AudioSource>& source, const SoundSetState& state) {
  // Both maps need an entry for the source. CreateEntry makes them, and Build and PlayDrain later
  // overwrite single start times.
  source->SetTime(state.StartTimes.At(source));  // set again, because the time returns to 0 at the end of the clip
  source->PlayDelayed(state.Delays.At(source));
}
void SoundSet::StopCurrent(const SoundSetState& state) {
  if (state.Current) state.Current->Stop();
}

namespace {

/// Plays the sounds of a weapon that charges, shoots and loses its charge.
class SoundSetSystem : public EntityLookup {
 public:
  struct WeaponNode : Node {
    Has<SoundSetSettings> Sounds;
    Has<SceneObjectComponent> Turret;
    Has<ReadinessSettings> Times;
  };
  struct SetNode : Node {
    Has<SoundSetSettings> Sounds;
    Has<SoundSetState> Set;
  };
  using VehicleNode = NodeWith<PartsShownMarker>;
  template <class State>
  struct SoundingNode : Node {
    Has<SoundSetSettings> Sounds;
    Has<SoundSetState> Set;
    Has<ReadinessSettings> Times;
    Has<WeaponReadiness> Readiness;
    Has<State> Is;
  };
  struct BlockedNode : Node {
    Has<FireBlocked> IsBlocked;
  };

  SoundSetSystem() {
    On<&SoundSetSystem::Build>();
    On<&SoundSetSystem::StopSet>();
    On<&SoundSetSystem::PlayCharge>();
    On<&SoundSetSystem::PlayChargeOnce>();
    On<&SoundSetSystem::StopInStandby>();
    On<&SoundSetSystem::PlayDrain>();
    On<&SoundSetSystem::PlayShot>();
    On<&SoundSetSystem::PlayShotOfOthers>();
  }

  /// Also runs when the server changes the times, and for a new turret, which has its own sounds.
  void Build(ComponentAddedEvent&, WeaponNode& weapon) {
    SoundSetSettings& sounds = *weapon.Sounds;
    weapon.Entity->AddComponentIfAbsent<SoundSetState>();
    auto& state = weapon.Entity->GetComponentOf<SoundSetState>();
    // A new turret brings settings without sources, while SoundSetState on the weapon entity can
    // still refer to the old ones. The old sound is therefore stopped and both maps are emptied
    // before the new entries go in.
    if (!sounds.Charge.Source) {
      SoundSet::StopCurrent(state);
      state.Delays.clear();
      state.StartTimes.clear();
      const Ref<Transform> place = weapon.Turret->GameObject->GetTransform();
      // The charge entry is created last, so a charge source that is set implies that the other
      // three entries have been created too.
      for (SoundSetEntry* entry : {&sounds.Tail, &sounds.Shot, &sounds.Drain, &sounds.Charge}) {
        CreateEntry(*entry, state, place);
      }
    }
    // Makes the clip end when charging ends: a 5 s clip with a charge time of 3 s starts at 2 s. A
    // clip shorter than the charge time starts at 0. This stays outside the block above, so that
    // changed times also reach existing sources.
    sounds.Charge.StartTime = std::max(0.0f, sounds.Charge.Source->Clip->Length - weapon.Times->ChargeTime);
    state.StartTimes[sounds.Charge.Source] = sounds.Charge.StartTime;
  }

  void StopSet(ComponentAddedEvent&, SoundingNode<ResetState>& weapon) { SoundSet::SwitchTo({}, *weapon.Set); }
  void PlayCharge(ComponentAddedEvent&, SoundingNode<TriggerDownState>& weapon) {
    SoundSet::SwitchTo(weapon.Sounds->Charge.Source, *weapon.Set);
  }
  /// Plays the sound only once, although a charging weapon can enter this state several times.
  void PlayChargeOnce(ComponentAddedEvent&, SoundingNode<ReadyToFireState>& weapon) {
    const Ref<AudioSource>& charge = weapon.Sounds->Charge.Source;
    // At a readiness of 1 there is nothing left to charge. The second condition holds back a
    // restart when PlayCharge has already made this source current.
    if (weapon.Readiness->Value < 1 && weapon.Set->Current != charge) SoundSet::SwitchTo(charge, *weapon.Set);
  }
  void StopInStandby(ComponentAddedEvent&, SoundingNode<StandbyState>& weapon) { SoundSet::StopCurrent(*weapon.Set); }

  void PlayDrain(ComponentAddedEvent&, SoundingNode<DrainingState>& weapon, Self<Optional<BlockedNode>> blocked) {
    // Returns before SwitchTo, so a blocked weapon leaves the current sound as it is.
    if (blocked) return;
    SoundSetEntry& drain = weapon.Sounds->Drain;
    drain.Source->SetVolume(drain.Volume);  // restores the volume, because the last fade has left the source silent
    // Has to be stored before SwitchTo, because PlayEntry takes the start time from this map.
    weapon.Set->StartTimes[drain.Source] = drain.StartTime + drain.Offset;
    if (Ref<VolumeFadeOut> fade = drain.Source->GetComponent<VolumeFadeOut>()) {
      // Only the remaining charge has to fade: at a readiness of 0.25 and a drain time of 4 s, the
      // fade lasts 1 s.
      fade->SetDuration(weapon.Times->DrainTime * weapon.Readiness->Value);
      fade->SetEnabled(true);
    }
    SoundSet::SwitchTo(drain.Source, *weapon.Set);
  }

  void PlayShot(ComponentAddedEvent&, SoundingNode<FiringState>& weapon) {
    // Skips the part of the drain clip that belongs to charge already missing. At a readiness of
    // 0.25 and a drain time of 4 s the offset is 3 s, which PlayDrain adds to the start time.
    weapon.Sounds->Drain.Offset = (1 - weapon.Readiness->Value) * weapon.Times->DrainTime;
    PlayShotAndTail(*weapon.Sounds, *weapon.Set);
  }
  /// The states of a weapon exist only in the game of its player, so the other players hear only its shots.
  void PlayShotOfOthers(BarrelDirectionEvent&, SetNode& weapon,
                        Joined<VehicleGroupComponent, ScatteredShots::OfOthers<VehicleNode>>) {
    PlayShotAndTail(*weapon.Sounds, *weapon.Set);
  }

 private:
  static void PlayShotAndTail(const SoundSetSettings& sounds, SoundSetState& state) {
    SoundSet::SwitchTo(sounds.Shot.Source, state);
    // Played directly, because SwitchTo would stop the shot. As Current remains the shot, the next
    // switch stops only that and lets the tail ring out.
    SoundSet::PlayEntry(sounds.Tail.Source, state);
  }
  static void CreateEntry(SoundSetEntry& entry, SoundSetState& state, const Ref<Transform>& place) {
    Ref<GameObject> instance = Object::Instantiate(entry.Prefab);
    instance->GetTransform()->SetParent(place);
    instance->GetTransform()->SetLocalPosition(Vector3::Zero);
    entry.Source = instance->GetComponent<AudioSource>();
    // Remembered before any fade has changed it, so that PlayDrain can restore it.
    entry.Volume = entry.Source->Volume();
    state.Delays[entry.Source] = entry.PlayDelay;
    state.StartTimes[entry.Source] = entry.StartTime;
  }
};

}  // namespace

INSTALL("AudioInstaller.Install", 500, SoundSetSystem);

}  // namespace game
