/*
 * Gives a turret a start, a loop and a stop sound that follow its rotation. Once the turret and
 * the shown parts of its vehicle both exist, the sound prefab is instantiated and a marker is
 * added that the later handlers require. Each TurretMovedEvent then compares the timestamps in
 * TurretSoundState and starts or stops the sequence, while loss of control or destruction stops
 * it. The Playing flag turns repeated starts and stops into no-ops.
 */
#include "audio/vehicle/turret_sound.h"

#include "battle/input/action_names.h"
#include "battle/input/input_service.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/turret/turret.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "platform/audio/audio_settings.h"

namespace game {

REGISTER(TurretSounds);
REGISTER(TurretSoundState);

void TurretSoundState::StartSequence() {
  if (Playing) return;
  StopSource->Stop();
  StartSource->Play();
  // Scheduled on the audio clock, so the loop begins when the start clip ends, whatever the frame
  // rate is. With a start clip of 0.4 s it begins 0.4 s from now.
  LoopSource->PlayScheduled(AudioSettings::DspTime() + StartSource->Clip->Length);
  Playing = true;
}
void TurretSoundState::StopSequence() {
  if (!Playing) return;
  StartSource->Stop();
  // Also cancels a loop that is scheduled but not yet audible, as when the turn ends during the
  // start clip.
  LoopSource->Stop();
  StopSource->Play();
  Playing = false;
}

namespace {

/// Plays a sound while the player's turret turns.
class TurretSoundSystem : public EntityLookup {
 public:
  static constexpr float Rest = 0.15f;  // seconds without movement after which the turret stands still

  using VehicleNode = NodeWith<PartsShownMarker>;
  using DeadNode = NodeWith<DestroyedComponent>;
  using DrivingNode = NodeWith<ControlEnabledComponent>;
  struct TurretNode : Node {
    Has<TurretSoundState> Sound;
    Has<SceneObjectComponent> Turret;
    // SpawnFor adds this marker, after which the turret no longer matches, so the two spawn
    // handlers can't create a second instance.
    Lacks<TurretSoundReadyMarker> IsSilent;
  };
  struct SoundingNode : Node {
    Has<TurretSoundState> Sound;
    Has<TurretState> Turret;
    Has<TurretSoundReadyMarker> IsReady;
  };

  TurretSoundSystem() {
    On<&TurretSoundSystem::Spawn>();
    On<&TurretSoundSystem::SpawnForNew>();
    On<&TurretSoundSystem::Update>();
    On<&TurretSoundSystem::StopWith>();
    On<&TurretSoundSystem::StopWithVehicle>();
  }

  void Spawn(ComponentAddedEvent&, VehicleNode&, Each<Joined<VehicleGroupComponent, TurretNode>> weapon) {
    SpawnFor(*weapon);
  }
  void SpawnForNew(ComponentAddedEvent&, TurretNode& weapon, Joined<VehicleGroupComponent, VehicleNode>) {
    SpawnFor(weapon);
  }

  /// Plays one sound for many small steps, as in slow aiming. Ignores short turns that only correct the aim after a
  /// shot or a bump. Without control, for example on a wreck, there is no sound.
  void Update(TurretMovedEvent&, SoundingNode& weapon, Joined<VehicleGroupComponent, NodeList<DrivingNode>> vehicle) {
    if (vehicle.empty()) return;
    TurretSoundState& sound = *weapon.Sound;
    const float now = Time::Now();
    // Must be computed before LastTurn is overwritten below, because it measures the gap since the
    // previous turning event.
    const bool hasRested = now - sound.LastTurn >= Rest;
    if (TurretControl::IsRotating(*weapon.Turret)) {
      if (hasRested) sound.TurnStart = now;
      sound.LastTurn = now;
      // For turning events at 5.00, 5.05, 5.10 and 5.20 s without player input, only the last
      // starts the sound, 0.20 s after TurnStart. With player input the first one does.
      if (now - sound.TurnStart >= Rest || IsTurnedByPlayer(*weapon.Turret)) sound.StartSequence();
    } else if (hasRested) {
      sound.StopSequence();
    }
  }
  void StopWith(ComponentRemovedEvent&, AnyOf<DrivingNode, NodeWith<DriveInputComponent>>,
                Each<Joined<VehicleGroupComponent, SoundingNode>> weapon) {
    if (weapon->Sound->StopSource) weapon->Sound->StopSequence();
  }
  void StopWithVehicle(ComponentAddedEvent&, DeadNode&, Each<Joined<VehicleGroupComponent, SoundingNode>> weapon) {
    weapon->Sound->StopSequence();
  }

 private:
  static inline Injected<IInputService> InputService;

  static bool IsTurnedByPlayer(const TurretState& turret) {
    return turret.InputAxis != 0 || turret.AutoCentre || InputService->AxisValue(TurretActions::Pointer, false) != 0;
  }

  static void SpawnFor(TurretNode& weapon) {
    TurretSoundState& sound = *weapon.Sound;
    Ref<GameObject> instance = Object::Instantiate(sound.Prefab);
    instance->GetTransform()->SetParent(weapon.Turret->GameObject->GetTransform());
    instance->GetTransform()->SetLocalPosition(Vector3::Zero);
    const TurretSounds& sources = *instance->GetComponent<TurretSounds>();
    sound.StartSource = sources.StartSource;
    sound.LoopSource = sources.LoopSource;
    sound.StopSource = sources.StopSource;
    sound.Playing = false;
    // Added last, so that handlers on SoundingNode match the turret only after its sources are
    // set.
    weapon.Entity->AddComponentOf<TurretSoundReadyMarker>();
  }
};

}  // namespace

INSTALL("AudioInstaller.Install", 500, TurretSoundSystem);

}  // namespace game
