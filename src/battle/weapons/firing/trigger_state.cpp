/*
 * Switches the charged weapons of the player's vehicle between firing and idle, and fires them
 * while the key is held. In each frame, CheckHold and CheckPress set the state from the input, and
 * FireAutomatically then acts on it. FireAllowedMarker follows the vehicle's
 * ControlEnabledComponent and is a condition for firing. The remaining handlers clean up the state
 * when the permission, the driver or the charge goes away.
 */
#include "battle/weapons/firing/trigger_state.h"

#include "battle/input/action_names.h"
#include "battle/input/input_service.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "battle/weapons/weapon_settings.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/weapon_state.h"

namespace game {

REGISTER(TriggerFiringState);
REGISTER(IdleState);

void TriggerState::EnterFiring(IEntity& entity) {
  // Removes the old state before it adds the new one, so that the weapon never has both. EnterIdle
  // keeps the same order.
  entity.RemoveComponentIfPresent<IdleState>();
  entity.AddComponentIfAbsent<TriggerFiringState>();
}
void TriggerState::EnterIdle(IEntity& entity) {
  entity.RemoveComponentIfPresent<TriggerFiringState>();
  entity.AddComponentIfAbsent<IdleState>();
}

namespace {

/// On a weapon that has used up its charge. It can fire again when the key is released or the charge is full. Without
/// this marker, it would fire with the little charge that returns in each frame.
struct ChargeSpentMarker : PlainComponent {};

/// Fires the player's weapons that use up a charge, while the key is held and some charge is left.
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
  struct HeldNode : ChargedNode {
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
    // Has to run after both checks, so that a key press can fire in the same frame and not one
    // frame later.
    On<&TriggerStateSystem::FireAutomatically>()
        .After<&TriggerStateSystem::CheckHold>()
        .After<&TriggerStateSystem::CheckPress>();
    On<&TriggerStateSystem::RestWhenForbidden>();
    On<&TriggerStateSystem::RestWithoutDriver>();
    On<&TriggerStateSystem::ForgetStates>();
  }

  void AllowFire(ComponentAddedEvent&, DrivingNode&, Each<Joined<VehicleGroupComponent, ChargedNode>> weapon) {
    weapon->Entity->AddComponentIfAbsent<FireAllowedMarker>();
  }
  // Covers a weapon that appears when its vehicle can already be driven. AllowFire covers the
  // opposite order.
  void AllowFireOfNew(ComponentAddedEvent&, ChargedNode& weapon, Joined<VehicleGroupComponent, DrivingNode>) {
    weapon.Entity->AddComponentIfAbsent<FireAllowedMarker>();
  }
  void ForbidFire(ComponentRemovedEvent&, DrivingNode&, Each<Joined<VehicleGroupComponent, ChargedNode>> weapon) {
    weapon->Entity->RemoveComponentIfPresent<FireAllowedMarker>();
  }

  void CheckHold(FrameEvent&, ChargedNode& weapon, OwnVehicle) {
    const bool isHeld = Input->IsActionHeld(WeaponActions::Fire);
    // Comes before CanFire, which refuses a weapon with this marker. If the charge reaches 0 while
    // the key is held and has grown to 0.01 a frame later, the marker stays and the weapon rests
    // until the charge is 1 or the key is released.
    if (!isHeld || weapon.Charge->Value >= 1) weapon.Entity->RemoveComponentIfPresent<ChargeSpentMarker>();
    CanFire(weapon) && isHeld ? TriggerState::EnterFiring(*weapon.Entity) : Rest(weapon);
  }
  void CheckPress(FrameEvent&, ChargedNode& weapon, OwnVehicle) {
    if (CanFire(weapon) && Input->IsActionTriggered(WeaponActions::Fire)) TriggerState::EnterFiring(*weapon.Entity);
  }
  void FireAutomatically(FrameEvent&, ChargedNode& weapon, Self<NodeWith<ShotCooldown>> cooldown, OwnVehicle) {
    // Not part of the node class, because `CheckHold` can add the state in this frame.
    if (!weapon.Entity->HasComponentOf<TriggerFiringState>()) return;
    // Written as a negated comparison, so that a charge that is not a number also counts as empty.
    if (!(weapon.Charge->Value > 0) || Input->IsActionReleased(WeaponActions::Fire)) {
      Rest(weapon);
    } else if (cooldown->Its->Value <= 0 && CanFire(weapon)) {
      FireWeapon(*weapon.Entity);
    }
  }

  void RestWhenForbidden(ComponentRemovedEvent&, StatesNode& weapon, OwnVehicle) {
    TriggerState::EnterIdle(*weapon.Entity);
  }
  // Without its driver, the weapon no longer matches the frame handlers, so a firing state would
  // stay on it forever.
  void RestWithoutDriver(ComponentRemovedEvent&, OwnVehicleNode&,
                         Each<Joined<VehicleGroupComponent, HeldNode>> weapon) {
    TriggerState::EnterIdle(*weapon->Entity);
  }
  // Removes both states and the spent marker, because the other handlers no longer match a weapon
  // without a charge.
  void ForgetStates(ComponentRemovedEvent&, ChargedNode& weapon) {
    weapon.Entity->RemoveComponentIfPresent<TriggerFiringState>();
    weapon.Entity->RemoveComponentIfPresent<IdleState>();
    weapon.Entity->RemoveComponentIfPresent<ChargeSpentMarker>();
  }

  static inline Injected<IInputService> Input;

 private:
  static bool CanFire(const ChargedNode& weapon) {
    return weapon.Charge->Value > 0 && weapon.Entity->HasComponentOf<FireAllowedMarker>() &&
           !weapon.Entity->HasComponentOf<ChargeSpentMarker>();
  }
  static void Rest(const ChargedNode& weapon) {
    // Must be read before EnterIdle removes the firing state. A weapon that was already idle with
    // an empty charge is not marked as spent.
    const bool isSpent = !(weapon.Charge->Value > 0) && weapon.Entity->HasComponentOf<TriggerFiringState>();
    if (isSpent) weapon.Entity->AddComponentIfAbsent<ChargeSpentMarker>();
    TriggerState::EnterIdle(*weapon.Entity);
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, TriggerStateSystem);

}  // namespace game
