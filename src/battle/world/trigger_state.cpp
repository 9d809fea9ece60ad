/*
 * Keeps the trigger state of weapons that run on charge, and fires them. A weapon gets
 * FireAllowedMarker while its vehicle can be driven; each frame, the charge and the fire key put
 * the player's own weapons into the firing or idle state, and those in the firing state shoot when
 * the cooldown is over and the marker is there. A second system mirrors the turret's hold key in a
 * marker on the player's weapons.
 */
#include "battle/world/trigger_state.h"

#include "battle/camera_input/action_names.h"
#include "battle/camera_input/input_service.h"
#include "battle/vehicle/groups.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/fire_events.h"
#include "battle/weapons/weapon_state.h"
#include "battle/world/weapon_charge.h"
#include "framework/system.h"

namespace game {

void TriggerState::EnterFiring(IEntity& entity) {
  // The other state goes first, so the entity never has both. Repeating the call changes nothing,
  // which matters because CheckHold makes it every frame.
  entity.RemoveComponentIfPresent<IdleState>();
  entity.AddComponentIfAbsent<TriggerFiringState>();
}
void TriggerState::EnterIdle(IEntity& entity) {
  entity.RemoveComponentIfPresent<TriggerFiringState>();
  entity.AddComponentIfAbsent<IdleState>();
}

namespace {

/// Weapons that live on their charge fire as long as the key is held and something is left.
class TriggerStateSystem : public EntityLookup {
 public:
  struct OwnVehicleNode : Node {
    Has<DriveInputComponent> Driver;
  };
  struct DrivingNode : Node {
    Has<ControlEnabledComponent> IsEnabled;
  };
  struct ChargedNode : Node {
    Has<WeaponCharge> Charge;
    Has<WeaponKindComponent> Weapon;
  };
  struct FiringNode : ChargedNode {
    Has<ShotCooldown> Cooldown;
    Has<TriggerFiringState> IsHeld;
  };
  struct StatesNode : ChargedNode {
    Has<FireAllowedMarker> IsAllowed;
  };
  using OwnVehicle = Joined<VehicleGroupComponent, OwnVehicleNode>;

  TriggerStateSystem() {
    On<&TriggerStateSystem::AllowFire>();
    On<&TriggerStateSystem::AllowFireOfNew>();
    On<&TriggerStateSystem::ForbidFire>();
    On<&TriggerStateSystem::CheckHold>();
    On<&TriggerStateSystem::CheckPress>();
    On<&TriggerStateSystem::FireAutomatically>();
    On<&TriggerStateSystem::RestWhenForbidden>();
    On<&TriggerStateSystem::ForgetStates>();
  }

  void AllowFire(ComponentAddedEvent&, DrivingNode&, Each<Joined<VehicleGroupComponent, ChargedNode>> weapon) {
    weapon->Entity->AddComponentIfAbsent<FireAllowedMarker>();
  }
  // For a weapon that arrives when its vehicle is already enabled; AllowFire covers the opposite
  // order.
  void AllowFireOfNew(ComponentAddedEvent&, ChargedNode& weapon, Joined<VehicleGroupComponent, DrivingNode>) {
    weapon.Entity->AddComponentIfAbsent<FireAllowedMarker>();
  }
  void ForbidFire(ComponentRemovedEvent&, DrivingNode&, Each<Joined<VehicleGroupComponent, ChargedNode>> weapon) {
    weapon->Entity->RemoveComponentIfPresent<FireAllowedMarker>();
  }

  void CheckHold(FrameEvent&, ChargedNode& weapon, OwnVehicle) {
    // FireAllowedMarker is not looked at, so a weapon can be in the firing state without
    // permission; FireAutomatically asks for it before a shot.
    bool fires = weapon.Charge->Value > 0 && Input->IsActionHeld(WeaponActions::Fire);
    (fires ? TriggerState::EnterFiring : TriggerState::EnterIdle)(*weapon.Entity);
  }
  // Reacts to the press itself and, unlike CheckHold, never puts the weapon to rest.
  void CheckPress(FrameEvent&, ChargedNode& weapon, OwnVehicle) {
    if (weapon.Charge->Value > 0 && Input->IsActionTriggered(WeaponActions::Fire)) {
      TriggerState::EnterFiring(*weapon.Entity);
    }
  }
  void FireAutomatically(FrameEvent&, FiringNode& weapon, OwnVehicle) {
    // The negation also ends firing for a charge of NaN, which a test for <= 0 would let through.
    if (!(weapon.Charge->Value > 0) || Input->IsActionReleased(WeaponActions::Fire)) {
      TriggerState::EnterIdle(*weapon.Entity);
    } else if (weapon.Cooldown->Value <= 0 && weapon.Entity->HasComponentOf<FireAllowedMarker>()) {
      // Charge and cooldown are only read here. With a charge of 0.4, a cooldown of 0 gives a
      // shot, and one of 0.2 leaves the weapon waiting in the firing state.
      ScheduleEventOfTypeOnNode<FireEvent>(weapon);
      ScheduleEventOfTypeOnNode<FireFollowEvent>(weapon);
    }
  }

  void RestWhenForbidden(ComponentRemovedEvent&, StatesNode& weapon) { TriggerState::EnterIdle(*weapon.Entity); }
  void ForgetStates(ComponentRemovedEvent&, ChargedNode& weapon) {
    // Both states go, since without a charge the weapon no longer matches the handlers that keep
    // them up to date.
    weapon.Entity->RemoveComponentIfPresent<TriggerFiringState>();
    weapon.Entity->RemoveComponentIfPresent<IdleState>();
  }

  static inline Injected<IInputService> Input;
};

/// Notes on the player's weapons that he holds the turret.
class HeldActionSystem : public EntityLookup {
 public:
  struct OwnVehicleNode : Node {
    Has<DriveInputComponent> Driver;
  };
  struct WeaponNode : Node {
    Has<WeaponKindComponent> Weapon;
  };
  using WeaponOf = Each<Joined<VehicleGroupComponent, WeaponNode>>;

  HeldActionSystem() {
    On<&HeldActionSystem::MarkHeld>();
    On<&HeldActionSystem::UnmarkReleased>();
  }
  void MarkHeld(FrameEvent&, OwnVehicleNode&, WeaponOf weapon) {
    // The opposite tests here and in UnmarkReleased make the marker follow the key on each weapon
    // of the vehicle.
    if (Input->IsActionHeld(TurretActions::Hold)) weapon->Entity->AddComponentIfAbsent<ActionHeldMarker>();
  }
  void UnmarkReleased(FrameEvent&, OwnVehicleNode&, WeaponOf weapon) {
    if (!Input->IsActionHeld(TurretActions::Hold)) weapon->Entity->RemoveComponentIfPresent<ActionHeldMarker>();
  }

  static inline Injected<IInputService> Input;
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, TriggerStateSystem);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, HeldActionSystem);

}  // namespace game
