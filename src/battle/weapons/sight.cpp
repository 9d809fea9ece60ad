/*
 * Raises a weapon's sight while its key is held, and switches the input context during the raise.
 * Markers on the weapon hold the phase: entering, then holding once the duration has passed, and
 * leaving when the key is released or the driver loses control. `SightState` carries the elapsed
 * time and the aim direction through these phases. The second system only watches the entering
 * marker, so its context ends whether the sight is fully up or the raise is broken off.
 */
#include "battle/weapons/sight.h"

#include "battle/input/action_names.h"
#include "battle/input/cursor_rules.h"
#include "battle/input/input_service.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/barrels/gun_elevation.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "services/math/mend_number.h"

namespace game {

REGISTER(SightSettings);

void SightSettings::Mend() {
  // A fresh object supplies the default values to fall back on.
  const SightSettings standard;
  MendNumber("a sight's EnterDuration", EnterDuration, 0, 60, standard.EnterDuration);
  MendNumber("a sight's FovBlendStart", FovBlendStart, 0, 60, standard.FovBlendStart);
  // A perspective view needs an angle above 0 and below 180 degrees, hence the limits 1 and 179.
  MendNumber("a sight's SightFovFrom", SightFovFrom, 1, 179, standard.SightFovFrom);
  MendNumber("a sight's SightFovTo", SightFovTo, 1, 179, standard.SightFovTo);
  MendNumber("a sight's YawLimit", YawLimit, 0, 180, standard.YawLimit);
  MendNumber("a sight's YawLimitApplied", YawLimitApplied, 0, 180, standard.YawLimitApplied);
  MendNumber("a sight's ExitFovRate", ExitFovRate, 1, 1e4f, standard.ExitFovRate);
  MendNumber("a sight's ExitFov", ExitFov, 1, 179, standard.ExitFov);
}

namespace {

/// Raises the sight while its key is held.
class SightSystem : public EntityLookup {
 public:
  struct SettingsNode : Node {
    Has<SightSettings> Settings;
  };
  struct WeaponNode : SettingsNode {
    Has<SightState> State;
    Has<SceneObjectComponent> Turret;
    // While the leaving marker is present, holding the key cannot raise the sight again.
    Lacks<SightLeavingMarker> IsReady;
  };
  struct GunNode : Node {
    Has<GunElevationState> Gun;
  };
  struct DriverNode : Node {
    Has<DriveInputComponent> Driver;
    Has<ControlEnabledComponent> Control;
  };

  SightSystem() {
    On<&SightSystem::AddSightState>();
    On<&SightSystem::UpdateSight>();
    On<&SightSystem::LowerSight>();
  }

  void AddSightState(ComponentAddedEvent&, SettingsNode& weapon) { weapon.Entity->AddComponentIfAbsent<SightState>(); }

  void UpdateSight(FrameEvent& event, WeaponNode& weapon, Self<Optional<GunNode>> gun,
                   Joined<VehicleGroupComponent, DriverNode>) {
    weapon.Settings->Mend();
    IEntity& entity = *weapon.Entity;
    SightState& sight = *weapon.State;
    bool isEntering = entity.HasComponentOf<SightEnteringMarker>(),
         isHeld = InputService->IsActionHeld(WeaponActions::Sight);
    if (!isEntering && !entity.HasComponentOf<SightHoldingMarker>()) {
      if (!isHeld) return;
      // Clears the elapsed time of the previous use, which would otherwise end the entering phase
      // too early.
      sight = {};
      // Set before the marker is added, so that whatever reacts to the marker finds a current
      // direction.
      Aim(weapon, gun);
      entity.AddComponentOf<SightEnteringMarker>();
      return;
    }
    if (!isHeld) return Lower(entity);
    sight.Elapsed += event.DeltaTime;
    Aim(weapon, gun);
    // The frame that starts the raise adds no time. With a duration of 0.25 s and frames of 0.1 s,
    // the third frame after it reaches 0.3 s and changes the phase. A duration of 0 still takes
    // one further frame.
    if (isEntering && sight.Elapsed >= weapon.Settings->EnterDuration) {
      entity.RemoveComponentOf<SightEnteringMarker>();
      entity.AddComponentOf<SightHoldingMarker>();
    }
  }
  // Runs when the driver node loses a component, such as its control, and lowers the sight even if
  // the key is still held.
  void LowerSight(ComponentRemovedEvent&, DriverNode&, Each<Joined<VehicleGroupComponent, WeaponNode>> weapon) {
    Lower(*weapon->Entity);
  }

  static inline Injected<IInputService> InputService;

 private:
  static void Aim(WeaponNode& weapon, const Optional<GunNode>& gun) {
    Vector3 direction = gun ? gun->Gun->Direction : Vector3();
    // A zero vector counts as no gun direction, so the turret's forward direction is used, as for
    // a weapon without a gun node.
    weapon.State->AimDirection =
        direction == Vector3() ? weapon.Turret->GameObject->GetTransform()->Forward() : direction;
  }
  static void Lower(IEntity& weapon) {
    // `LowerSight` also gets here for weapons whose sight is down. Without this check, they would
    // be marked as leaving.
    if (!weapon.HasComponentOf<SightEnteringMarker>() && !weapon.HasComponentOf<SightHoldingMarker>()) return;
    weapon.RemoveComponentIfPresent<SightEnteringMarker>();
    weapon.RemoveComponentIfPresent<SightHoldingMarker>();
    weapon.AddComponentOf<SightLeavingMarker>();
  }
};

/// Disables mouse aiming while the camera moves to the gun.
class InputContextSwitchSystem : public EntityLookup {
 public:
  struct EnteringNode : Node {
    Has<SightEnteringMarker> Phase;
  };
  struct OptionsNode : Node {
    Has<CursorLockSetting> Cursor;
  };

  InputContextSwitchSystem() {
    On<&InputContextSwitchSystem::EnterSightContext>();
    On<&InputContextSwitchSystem::LeaveSightContext>();
  }

  void EnterSightContext(ComponentAddedEvent&, EnteringNode&) {
    InputService->DeactivateContext(InputContexts::MouseLook);
    InputService->ReleaseAllKeys();
    InputService->ActivateContext(SightContext);
  }
  /// Lets the panels decide whether the mouse aims again, because one of them may have opened in the meantime.
  void LeaveSightContext(ComponentRemovedEvent&, EnteringNode&, All<Optional<OptionsNode>> options) {
    InputService->DeactivateContext(SightContext);
    // Without an options node, no event is sent.
    if (options) ScheduleEventOfTypeOnNode<MouseLookResumeEvent>(*options);
  }

  static inline Injected<IInputService> InputService;

 private:
  static constexpr std::string_view SightContext = "Sight";
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, SightSystem);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, InputContextSwitchSystem);

}  // namespace game
