/*
 * Turns changes of health into a sound for the player's own vehicle. HealthLossSystem keeps a copy
 * of each vehicle's last health and schedules VehicleHurtEvent when the new value is lower.
 * DamageSoundSystem answers that event for the vehicle with a driver's input and a sound, and
 * reports each sound it really played.
 */
#include "audio/vehicle/damage_sounds.h"

#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "services/scene/one_shot_sound.h"

namespace game {

REGISTER(DamageSoundComponent);

namespace {

struct KnownHealthComponent : PlainComponent {
  float Value = 0;  // health at the last check
};

/// Sends VehicleHurtEvent when a vehicle loses health.
class HealthLossSystem : public EntityLookup {
 public:
  struct NewNode : Node {
    Has<HealthComponent> Health;
    // NoteHealth adds this component, so the starting health is noted once and later changes go to
    // CompareHealth.
    Lacks<KnownHealthComponent> IsNew;
  };
  struct VehicleNode : Node {
    Has<HealthComponent> Health;
    Has<KnownHealthComponent> Known;
  };
  HealthLossSystem() {
    On<&HealthLossSystem::NoteHealth>();
    On<&HealthLossSystem::CompareHealth>();
  }

  void NoteHealth(ComponentAddedEvent&, NewNode& vehicle) {
    vehicle.Entity->AddComponentOf<KnownHealthComponent>([&](auto& known) { known.Value = vehicle.Health->Value; });
  }
  void CompareHealth(HealthChangedEvent&, VehicleNode& vehicle) {
    // The new health is stored even when it rose, so later losses are measured from there: 100,
    // 60, 80, 70 sends events for 60 and 70.
    const float before = std::exchange(vehicle.Known->Value, vehicle.Health->Value);
    if (vehicle.Health->Value < before) ScheduleEventOfTypeOnNode<VehicleHurtEvent>(vehicle);
  }
};

/// Plays a sound when the player's vehicle is damaged, at most twice a second.
class DamageSoundSystem : public EntityLookup {
 public:
  struct OwnNode : Node {
    Has<DamageSoundComponent> Sound;
    Has<DriveInputComponent> Driver;
  };
  DamageSoundSystem() { On<&DamageSoundSystem::PlayThrottledSound>(); }

  void PlayThrottledSound(VehicleHurtEvent&, OwnNode& vehicle) {
    // Damage within the half second after a sound is dropped, not postponed, and sends no
    // DamageSoundPlayedEvent.
    if (OneShotSound::TryPlayThrottled(vehicle.Sound->Prefab, 0, 0.5f)) {
      ScheduleEventOfTypeOnNode<DamageSoundPlayedEvent>(vehicle);
    }
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, HealthLossSystem);
INSTALL("GameSceneSetup.RegisterSystems", 500, DamageSoundSystem);

}  // namespace game
