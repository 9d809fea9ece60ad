/*
 * Maps what happens to a vehicle to eight sound slots, indexed by VehicleSound. Attach fills the
 * slots once the vehicle's parts are shown, picks the mixer group of the halt sound and adds
 * VoiceReadyMarker, without which the handlers that play sounds don't match the vehicle. Component
 * changes and events then lead to Restart, which plays the slot from its beginning. All slots are
 * stopped when the vehicle is no longer destroyed or its parts are removed.
 */
#include "audio/vehicle/vehicle_event_sounds.h"

#include "audio/vehicle/damage_sounds.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/contacts/impact_report.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "model/vehicle/model_objects.h"

namespace game {

REGISTER(VehicleVoice);
REGISTER(MixerGroupPair);

namespace {

struct VoiceReadyMarker : PlainComponent {
  // Minus infinity makes the first loss count as an isolated hit, because the time since it is
  // infinite and so not below the pause.
  float LastLoss = -Mathf::Infinity;  // time at which the vehicle last lost health
};

/// Plays one sound for each kind of event that happens to a vehicle.
class EightSoundSystem : public EntityLookup {
 public:
  struct ShownNode : Node {
    Has<VehicleVoice> Voice;
    Has<SceneObjectComponent> Model;
    Has<PartsShownMarker> IsThere;
  };
  struct OwnNode : ShownNode {
    Has<DriveInputComponent> Driver;
  };
  struct OtherNode : ShownNode {
    Lacks<DriveInputComponent> Driver;
  };
  struct VehicleNode : Node {
    Has<VehicleVoice> Voice;
    Has<VoiceReadyMarker> IsReady;
  };
  // Serves both ends of a state: the added event marks its beginning, as in SoundGhost, and the
  // removed event its end, as in SoundSolid.
  template <class State>
  struct StateNode : VehicleNode {
    Has<State> Is;
  };

  EightSoundSystem() {
    On<&EightSoundSystem::AttachOwn>();
    On<&EightSoundSystem::AttachOther>();
    On<&EightSoundSystem::SoundAppear>();
    On<&EightSoundSystem::SoundStart>();
    On<&EightSoundSystem::SoundDamage>();
    On<&EightSoundSystem::SoundGhost>();
    On<&EightSoundSystem::SoundSolid>();
    On<&EightSoundSystem::SoundHalt>();
    On<&EightSoundSystem::SoundExplode>();
    On<&EightSoundSystem::SoundLand>();
    On<&EightSoundSystem::StopWhenBack>();
    On<&EightSoundSystem::StopWithParts>();
  }

  // OwnNode and OtherNode exclude each other through DriveInputComponent. A shown vehicle that
  // gains or loses that component changes from one to the other, so Attach runs again and replaces
  // its sources.
  void AttachOwn(ComponentAddedEvent&, OwnNode& vehicle) { Attach(vehicle, true); }
  void AttachOther(ComponentAddedEvent&, OtherNode& vehicle) { Attach(vehicle, false); }

  void SoundAppear(ComponentAddedEvent&, VehicleNode& vehicle) { Restart(vehicle, VehicleSound::Appear); }
  void SoundStart(ComponentAddedEvent&, StateNode<ControlEnabledComponent>& vehicle) {
    Restart(vehicle, VehicleSound::Start);
  }
  /// Does not restart the sound during continuous damage, so that it plays to its end.
  void SoundDamage(VehicleHurtEvent&, VehicleNode& vehicle) {
    constexpr float pause = 0.3f;  // seconds; longer than the time between two hits of a stream
    // The exchange stores the new time and returns the old one. For hits at 2.0, 2.1 and 3.0 s,
    // the second comes after 0.1 s and restarts the sound only if it has ended, while the third
    // comes after 0.9 s and always restarts it.
    const bool isSteady = Time::Now() - std::exchange(vehicle.IsReady->LastLoss, Time::Now()) < pause;
    if (!isSteady || !IsPlaying(vehicle, VehicleSound::Damage)) Restart(vehicle, VehicleSound::Damage);
  }
  void SoundGhost(ComponentAddedEvent&, StateNode<GhostComponent>& vehicle) { Restart(vehicle, VehicleSound::Ghost); }
  void SoundSolid(ComponentRemovedEvent&, StateNode<GhostComponent>& vehicle) { Restart(vehicle, VehicleSound::Solid); }
  void SoundHalt(ComponentRemovedEvent&, StateNode<ControlEnabledComponent>& vehicle) {
    Restart(vehicle, VehicleSound::Halt);
  }
  void SoundExplode(VehicleExplodedEvent&, VehicleNode& vehicle) { Restart(vehicle, VehicleSound::Explode); }
  void SoundLand(ImpactReportEvent& impact, VehicleNode& vehicle) {
    if (impact.Kind == ImpactKind::Level) Restart(vehicle, VehicleSound::Land);
  }

  void StopWhenBack(ComponentRemovedEvent&, StateNode<DestroyedComponent>& vehicle) { StopAll(*vehicle.Voice); }
  void StopWithParts(ComponentRemovedEvent&, StateNode<PartsShownMarker>& vehicle) { StopAll(*vehicle.Voice); }

 private:
  static void Attach(ShownNode& vehicle, bool primaryMix) {
    const Ref<Transform> place = vehicle.Model->GameObject->GetTransform();
    for (const Ref<SoundSlot>& slot : vehicle.Voice->Slots) {
      if (slot->Source) Object::Destroy(slot->Source->GetGameObject());  // the player's own vehicle has a different mix
      slot->SpawnInto(place);
    }
    // Read after the loop, because the halt source comes from the slot that has just been spawned.
    // Its prefab must carry a MixerGroupPair, which is dereferenced without a check.
    const Ref<AudioSource>& halt = (*vehicle.Voice)[VehicleSound::Halt]->Source;
    const MixerGroupPair& groups = *halt->GetComponent<MixerGroupPair>();
    halt->OutputAudioMixerGroup = primaryMix ? groups.Primary : groups.Secondary;
    // Added after the slots are filled, because the marker completes VehicleNode and so leads to
    // SoundAppear. A repeated Attach keeps the existing marker and its LastLoss.
    vehicle.Entity->AddComponentIfAbsent<VoiceReadyMarker>();
  }
  static bool IsPlaying(const VehicleNode& vehicle, VehicleSound sound) {
    const Ref<AudioSource>& source = (*vehicle.Voice)[sound]->Source;
    // A missing source counts as not playing. SoundDamage then calls Restart, which returns on the
    // same condition.
    return source && source->IsPlaying();
  }
  static void Restart(VehicleNode& vehicle, VehicleSound sound) {
    const Ref<AudioSource>& source = (*vehicle.Voice)[sound]->Source;
    // The object of the source is inactive while its scene is being destroyed.
    if (!source || !source->GetGameObject()->ActiveInHierarchy()) return;
    if (source->IsPlaying()) source->Stop();
    source->Play();
  }
  static void StopAll(const VehicleVoice& voice) {
    for (const Ref<SoundSlot>& slot : voice.Slots) {
      if (slot && slot->Source && slot->Source->IsPlaying()) slot->Source->Stop();
    }
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, EightSoundSystem);

}  // namespace game
