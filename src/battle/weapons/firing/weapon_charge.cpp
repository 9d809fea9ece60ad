/*
 * Fills and reduces the charges of modules and weapons, and shows the result as one marker on the
 * owner of the charge. Frame events add or subtract a rate multiplied by the frame time, while
 * shots and activations subtract a fixed cost. All of these changes pass through Fill or Change,
 * which keep the charge within 0 to 1. TriggerFiringState decides whether a weapon fills or
 * drains. The setting components on an entity decide which handlers apply to it.
 */
#include "battle/weapons/firing/weapon_charge.h"

#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/module_activation.h"
#include "battle/weapons/firing/trigger_state.h"
#include "framework/system.h"
#include "services/math/mend_number.h"
#include "services/scene/entity_extensions.h"

namespace game {

REGISTER(WeaponCharge);
REGISTER(ChargeOwnerComponent);
REGISTER(ModuleChargeRate);
REGISTER(ModuleChargeCost);
REGISTER(ChargeFillRate);
REGISTER(ChargeDrainRate);
REGISTER(ChargeShotCost);
REGISTER(ChargeReserve);
REGISTER(StreamChargeRates);
REGISTER(ChargePool);
REGISTER(PoolRegeneration);

// The group lists all three markers, so that the new one replaces whichever the owner has. The
// charge must have an owner here, because the pointer is dereferenced.
template <class Marker>
static void Mark(const ChargeOwnerComponent& charge) {
  static const EntityExtensions::Group markers{&ClassOf<ChargeFullMarker>(), &ClassOf<ChargeNotFullMarker>(),
                                               &ClassOf<ChargeCycleMarker>()};
  EntityExtensions::AddComponentOfType<Marker>(*charge.Owner, markers);
}
void ChargeMarks::MarkChargeFull(const ChargeOwnerComponent& charge) { Mark<ChargeFullMarker>(charge); }
void ChargeMarks::MarkChargeNotFull(const ChargeOwnerComponent& charge) { Mark<ChargeNotFullMarker>(charge); }
void ChargeMarks::MarkChargeCycle(const ChargeOwnerComponent& charge) { Mark<ChargeCycleMarker>(charge); }

namespace {

// Checks an amount before each use, because the server can change it at any time.
float Limited(float& amount) {
  // Works on the setting itself, so a mended amount stays in the component. Negative amounts down
  // to -1000 are accepted.
  MendNumber("the change of a charge", amount, -1000, 1000, 0);
  return amount;
}
// Returns a reference to the stored value, so that Fill can mend it and add to it in one step.
float& ValueOf(WeaponCharge& charge) {
  if (charge.Value > 1) charge.Value = 1;  // rounding errors can make the sum greater than 1
  MendNumber("a charge", charge.Value, 0, 1, 0);
  return charge.Value;
}

// A charge of 0.98 that gains 0.03 is cut to exactly 1 and marks the owner as full. A charge that
// is already full marks the owner again with each call, which is how a second full charge restores
// a marker that ChargeRemovalSystem has removed. Below 1, the markers stay as they are.
void Fill(WeaponCharge& charge, float amount, const ChargeOwnerComponent& owner) {
  ValueOf(charge) += amount;
  if (!(charge.Value >= 1)) return;
  charge.Value = 1;
  ChargeMarks::MarkChargeFull(owner);
}
// Stops at the limits: a charge of 0.1 minus a cost of 0.25 gives 0. Leaves the markers to the
// caller.
void Change(WeaponCharge& charge, float amount) { charge.Value = Mathf::Clamp01(ValueOf(charge) + amount); }
// For a charge that has just appeared and can have any value. The exact comparison with 1 works
// because Fill stores exactly 1 and ValueOf cuts larger values.
void Sync(WeaponCharge& charge, const ChargeOwnerComponent& owner) {
  (ValueOf(charge) == 1 ? ChargeMarks::MarkChargeFull : ChargeMarks::MarkChargeNotFull)(owner);
}

/// Removes the owner's ChargeFullMarker together with the charge. If the owner has another full charge, that charge
/// adds the marker again.
class ChargeRemovalSystem : public EntityLookup {
 public:
  struct ChargeNode : Node {
    Has<WeaponCharge> Charge;
    Has<ChargeOwnerComponent> Owner;
  };
  ChargeRemovalSystem() { On<&ChargeRemovalSystem::Unmark>(); }

  void Unmark(ComponentRemovedEvent&, ChargeNode& charge) {
    // The charge can be removed when it has no owner, so the pointer is checked first.
    if (charge.Owner->Owner) charge.Owner->Owner->RemoveComponentIfPresent<ChargeFullMarker>();
  }
};

/// Fills the charge of modules all the time, and reduces it with each use.
class ChargeSystem : public EntityLookup {
 public:
  struct RateNode : Node {
    Has<ModuleChargeRate> Settings;
    Has<WeaponCharge> Charge;
    Has<ChargeOwnerComponent> Owner;
  };
  struct CostNode : Node {
    Has<ModuleChargeCost> Settings;
    Has<WeaponCharge> Charge;
    Has<ChargeOwnerComponent> Owner;
  };

  ChargeSystem() {
    On<&ChargeSystem::Accumulate>();
    On<&ChargeSystem::Consume>();
    On<&ChargeSystem::SyncReadiness>();
  }

  void Accumulate(FrameEvent& frame, RateNode& module) {
    // With a rate of 0.1, an empty charge is full after 10 seconds, whatever the frame rate is.
    Fill(*module.Charge, Limited(module.Settings->Rate) * frame.DeltaTime, *module.Owner);
  }
  // A shot and an activation cost the same. Whether the charge is sufficient is not checked here.
  void Consume(AnyOf<FireEvent, ActivationSignal>, CostNode& module) {
    Change(*module.Charge, -Limited(module.Settings->Cost));
    ChargeMarks::MarkChargeNotFull(*module.Owner);
  }
  void SyncReadiness(ComponentAddedEvent&, RateNode& module) { Sync(*module.Charge, *module.Owner); }
};

/// Fills the charge of weapons while their trigger is released, and reduces it while they fire.
class WeaponChargeSystem : public EntityLookup {
 public:
  struct FillNode : Node {
    Has<ChargeFillRate> Settings;
    Has<WeaponCharge> Charge;
    Has<ChargeOwnerComponent> Owner;
    Lacks<TriggerFiringState> IsFree;
  };
  struct DrainNode : Node {
    Has<ChargeDrainRate> Settings;
    Has<WeaponCharge> Charge;
    Has<TriggerFiringState> IsHeld;
  };
  struct CostNode : Node {
    Has<ChargeShotCost> Settings;
    Has<WeaponCharge> Charge;
  };
  struct ReserveNode : Node {
    Has<ChargeReserve> Settings;
    Has<WeaponCharge> Charge;
  };
  struct UsedNode : Node {
    Has<ChargeFillRate> Settings;
    Has<ChargeOwnerComponent> Owner;
    Has<TriggerFiringState> IsHeld;
  };
  struct PoolNode : Node {
    Has<PoolRegeneration> Settings;
    Has<ChargePool> Pool;
  };

  WeaponChargeSystem() {
    On<&WeaponChargeSystem::FillFree>();
    On<&WeaponChargeSystem::Drain>();
    // Late, so that ShotPowerSystem::Take still reads the charge from before the shot. With a
    // charge of 1 and a cost of 0.3, the power is 1, and the charge falls to 0.7 afterwards.
    OnLate<&WeaponChargeSystem::Pay>();
    On<&WeaponChargeSystem::Cap>();
    On<&WeaponChargeSystem::BeginCycle>();
    On<&WeaponChargeSystem::EndCycle>();
    On<&WeaponChargeSystem::FillPool>();
  }

  void FillFree(FrameEvent& frame, FillNode& weapon) {
    Fill(*weapon.Charge, Limited(weapon.Settings->Rate) * frame.DeltaTime, *weapon.Owner);
  }
  void Drain(FrameEvent& frame, DrainNode& weapon) {
    Change(*weapon.Charge, -Limited(weapon.Settings->Rate) * frame.DeltaTime);
  }
  void Pay(FireEvent&, CostNode& weapon) { Change(*weapon.Charge, -Limited(weapon.Settings->Cost)); }
  void Cap(ComponentAddedEvent&, ReserveNode& weapon) {
    float& value = weapon.Charge->Value;
    // A share of 0.25 cuts a full charge to 0.75 and leaves a charge of 0.5 alone. The clamp
    // covers shares below 0 or above 1.
    value = Mathf::Clamp01(std::min(value, 1 - Limited(weapon.Settings->Share)));
  }
  void BeginCycle(ComponentAddedEvent&, UsedNode& weapon) { ChargeMarks::MarkChargeCycle(*weapon.Owner); }
  // Runs when the trigger state ends. If the charge is still full, FillFree marks the owner as
  // full again.
  void EndCycle(ComponentRemovedEvent&, UsedNode& weapon) { ChargeMarks::MarkChargeNotFull(*weapon.Owner); }

  void FillPool(FrameEvent& frame, PoolNode& node) {
    ChargePool& pool = *node.Pool;
    MendNumber("the size of a charge pool", pool.Max, 0, 1000000, 0);
    MendNumber("the content of a charge pool", pool.Current, 0, 1000000, 0);
    pool.Current += Limited(node.Settings->Rate) * frame.DeltaTime;
    // With a maximum of 100, a content of 99.9 that gains 0.2 ends at 100. If the maximum shrinks,
    // the content follows it, and a negative rate stops at 0.
    pool.Current = pool.Current < 0 ? 0 : std::min(pool.Max, pool.Current);
  }
};

/// Fills and reduces the charge of weapons that have StreamChargeRates.
class StreamChargeSystem : public EntityLookup {
 public:
  struct StreamNode : Node {
    Has<StreamChargeRates> Settings;
    Has<WeaponCharge> Charge;
    Has<ChargeOwnerComponent> Owner;
  };
  struct FreeNode : StreamNode {
    Lacks<TriggerFiringState> IsFree;
  };
  struct HeldNode : StreamNode {
    Has<TriggerFiringState> IsHeld;
  };

  StreamChargeSystem() {
    On<&StreamChargeSystem::FillStream>();
    On<&StreamChargeSystem::DrainStream>();
    On<&StreamChargeSystem::CheckFull>();
    On<&StreamChargeSystem::BeginStream>();
  }

  void FillStream(FrameEvent& frame, FreeNode& weapon) {
    Fill(*weapon.Charge, Limited(weapon.Settings->FillRate) * frame.DeltaTime, *weapon.Owner);
  }
  void DrainStream(FrameEvent& frame, HeldNode& weapon) {
    Change(*weapon.Charge, -Limited(weapon.Settings->DrainRate) * frame.DeltaTime);
  }
  // StreamNode does not include the trigger state, so this runs when the charge and its settings
  // come together, not with each press or release.
  void CheckFull(ComponentAddedEvent&, StreamNode& weapon) { Sync(*weapon.Charge, *weapon.Owner); }
  void BeginStream(ComponentAddedEvent&, HeldNode& weapon) { ChargeMarks::MarkChargeCycle(*weapon.Owner); }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, ChargeRemovalSystem);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, ChargeSystem);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, WeaponChargeSystem);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, StreamChargeSystem);

}  // namespace game
