#include "battle/weapons/sight.h"

#include "battle/camera_input/action_names.h"
#include "battle/camera_input/input_service.h"
#include "battle/vehicle/groups.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/weapon_state.h"
#include "framework/system.h"
#include "fx/vehicle_model/model_objects.h"

namespace game {

REGISTER(SightSettings);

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
    IEntity& entity = *weapon.Entity;
    SightState& sight = *weapon.State;
    bool isEntering = entity.HasComponentOf<SightEnteringMarker>(),
         isHeld = InputService->IsActionHeld(WeaponActions::Sight);
    if (!isEntering && !entity.HasComponentOf<SightHoldingMarker>()) {
      if (!isHeld) return;
      sight = {};
      Aim(weapon, gun);
      entity.AddComponentOf<SightEnteringMarker>();
      return;
    }
    if (!isHeld) return Lower(entity);
    sight.Elapsed += event.DeltaTime;
    Aim(weapon, gun);
    if (isEntering && sight.Elapsed >= weapon.Settings->EnterDuration) {
      entity.RemoveComponentOf<SightEnteringMarker>();
      entity.AddComponentOf<SightHoldingMarker>();
    }
  }
  void LowerSight(ComponentRemovedEvent&, DriverNode&, Joined<VehicleGroupComponent, WeaponNode> weapon) {
    Lower(*weapon->Entity);
  }

  static inline Injected<IInputService> InputService;

 private:
  static void Aim(WeaponNode& weapon, const Optional<GunNode>& gun) {
    Vector3 direction = gun ? gun->Gun->Direction : Vector3();
    weapon.State->AimDirection =
        direction == Vector3() ? weapon.Turret->GameObject->GetTransform()->Forward() : direction;
  }
  static void Lower(IEntity& weapon) {
    if (!weapon.HasComponentOf<SightEnteringMarker>() && !weapon.HasComponentOf<SightHoldingMarker>()) return;
    weapon.RemoveComponentIfPresent<SightEnteringMarker>();
    weapon.RemoveComponentIfPresent<SightHoldingMarker>();
    weapon.AddComponentOf<SightLeavingMarker>();
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, SightSystem);

}  // namespace game
