/*
 * Equips a weapon from a table that maps its kind number to components, a ray filter and a type of
 * targeting. This needs both the weapon and its vehicle, as the filter is made for the vehicle, so
 * whichever arrives second starts it. The new targeting component then lets the mask system adjust
 * the filter for kinds that see targets only. When the weapon loses its kind or its vehicle, the
 * components from the table are removed, while the tracking and cooldown state stays.
 */
#include "battle/weapons/weapon_kinds.h"

#include "battle/teams/hostility.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/barrels/gun_elevation.h"
#include "battle/weapons/targeting/current_target.h"
#include "battle/weapons/targeting/ray_targeting.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/weapon_state.h"
#include "services/scene/entity_extensions.h"

namespace game {

namespace {

using Step = void (*)(IEntity& weapon);

template <class T>
void Add(IEntity& weapon) {
  weapon.AddComponentIfAbsent<T>();  // a delayed shot can have added WeaponComponentJ before
}
template <bool First, bool Second>
void AddFlags(IEntity& weapon) {
  weapon.AddComponentIfAbsent<WeaponFlagsComponent>();  // armed objects already have this component
  auto& flags = weapon.GetComponentOf<WeaponFlagsComponent>();
  // Written even if the component was already there, so that flags set for an earlier kind do not
  // remain.
  flags.FirstFlag = First;
  flags.SecondFlag = Second;
}

constexpr Step A = Add<WeaponComponentA>, B = Add<WeaponComponentB>, C = Add<WeaponComponentC>,
               D = Add<WeaponComponentD>, E = Add<WeaponComponentE>, F = Add<WeaponComponentF>,
               G = Add<WeaponComponentG>, H = Add<WeaponComponentH>, I = Add<WeaponComponentI>,
               J = Add<WeaponComponentJ>, K = Add<WeaponComponentK>, L = Add<WeaponComponentL>,
               Marker = Add<WeaponMarkerComponent>;

using MakeFilter = std::shared_ptr<RayFilter> (*)(IEntity& owner);
// The makers share one signature, so that the table can hold them as function pointers. Each call
// makes a new filter, so a mask set for one weapon does not affect another.
std::shared_ptr<RayFilter> Plain(IEntity& owner) { return std::make_shared<RayFilter>(owner); }
std::shared_ptr<RayFilter> Piercing(IEntity& owner) { return std::make_shared<RayFilterVariant>(owner); }
std::shared_ptr<RayFilter> Ricochet(IEntity& owner) { return std::make_shared<RicochetFilter>(owner, 0.5f); }

// The defaults describe an ordinary kind, so a row of the table can stop after the last field that
// differs from them.
struct WeaponKind {
  std::vector<Step> Components;  // added in this order
  MakeFilter Filter = Plain;
  bool HasOtherTargeting = false;
  bool SeesTargetsOnly = false;  // ignores vehicles that have just appeared
};

// Kinds count from 1 and are rows of the table: 1 gives index 0, 11 gives the last row, and 0 or
// 12 gives null. New kinds belong at the end, as an insertion would renumber those after it. The
// table is static, so the returned pointer stays valid.
const WeaponKind* FindKind(int number) {
  static const std::vector<WeaponKind> kinds{
      {{A, B, C, D, E, F}},
      {{A, G, H, AddFlags<false, true>, Marker}, Piercing, false, true},
      {{A, G, H, AddFlags<false, true>, Marker}, Piercing, false, true},
      {{B, D, E, A, F, AddFlags<true, false>}, Plain, true},
      {{A, G, H, AddFlags<false, false>, E, F}, Plain, false, true},
      {{A, I, J, D, E, C, AddFlags<true, false>, F}, Piercing},
      {{A, K, D, E, C, F}},
      {{A, B, D, E, C, AddFlags<true, false>, F}},
      {{A, B, L, E, C, F}},
      {{A, D, AddFlags<false, false>, E, C, F}},
      {{A, B, L, E, C, F}, Ricochet},
  };
  return number >= 1 && number <= static_cast<int>(kinds.size()) ? &kinds[number - 1] : nullptr;
}

/// Adds the components that a weapon of each kind needs.
class WeaponBuilderSystem : public EntityLookup {
 public:
  struct WeaponNode : Node {
    Has<WeaponKindComponent> Kind;
  };
  // Includes the vehicle group, so that Dismantle also runs when the weapon only leaves its
  // vehicle.
  struct MountedNode : WeaponNode {
    Has<VehicleGroupComponent> Vehicle;
  };
  struct VehicleNode : Node {
    Has<TargetMarkerComponent> IsTarget;
  };
  struct DrivingNode : Node {
    Has<ControlEnabledComponent> Control;
  };
  WeaponBuilderSystem() {
    On<&WeaponBuilderSystem::AddState>();
    On<&WeaponBuilderSystem::Build>();
    On<&WeaponBuilderSystem::BuildForNewVehicle>();
    On<&WeaponBuilderSystem::Dismantle>();
    On<&WeaponBuilderSystem::CueStart>();
    On<&WeaponBuilderSystem::CueEnd>();
  }

  // This state does not depend on the kind, so it is added even for an unknown number and without
  // waiting for a vehicle.
  void AddState(ComponentAddedEvent&, WeaponNode& weapon) {
    weapon.Entity->AddComponentIfAbsent<TargetTracking>();
    weapon.Entity->AddComponentIfAbsent<LatestTargetResult>();
    weapon.Entity->AddComponentIfAbsent<TrackedResult>();
    weapon.Entity->AddComponentIfAbsent<GunElevationState>();
    weapon.Entity->AddComponentIfAbsent<ShotCooldown>();
  }

  void Build(ComponentAddedEvent&, WeaponNode& weapon, Joined<VehicleGroupComponent, NodeList<VehicleNode>> vehicles) {
    // An empty list means that the vehicle is not there yet; BuildForNewVehicle then equips the
    // weapon later.
    if (!vehicles.empty()) Equip(weapon, *vehicles[0].Entity);
  }
  /// A weapon can arrive before its vehicle, and can stay when its vehicle is replaced.
  void BuildForNewVehicle(ComponentAddedEvent&, VehicleNode& vehicle,
                          Each<Joined<VehicleGroupComponent, WeaponNode>> weapon) {
    Equip(*weapon, *vehicle.Entity);
  }

  /// Removes the components of the old kind, because a weapon can get another kind or another vehicle.
  void Dismantle(ComponentRemovedEvent&, MountedNode& weapon) {
    // Lists the components of all kinds, not just those of the current one. A component that is
    // new in the table has to be added here as well, or it would survive a change of kind.
    EntityExtensions::RemoveComponents<WeaponComponentA, WeaponComponentB, WeaponComponentC, WeaponComponentD,
                                       WeaponComponentE, WeaponComponentF, WeaponComponentG, WeaponComponentH,
                                       WeaponComponentI, WeaponComponentJ, WeaponComponentK, WeaponComponentL,
                                       WeaponMarkerComponent, WeaponFlagsComponent, RayTargeting, AltRayTargeting>(
        *weapon.Entity);
  }

  void CueStart(ComponentAddedEvent&, DrivingNode&, Each<Joined<VehicleGroupComponent, WeaponNode>> weapon) {
    weapon->Entity->AddComponentIfAbsent<WeaponCueComponentA>();
  }
  void CueEnd(ComponentRemovedEvent&, DrivingNode&, Each<Joined<VehicleGroupComponent, WeaponNode>> weapon) {
    weapon->Entity->AddComponentIfAbsent<WeaponCueComponentB>();
  }

 private:
  void Equip(const WeaponNode& weapon, IEntity& owner) {
    const WeaponKind* kind = FindKind(weapon.Kind->Kind);
    // An unknown number returns before any component is added or removed.
    if (!kind) {
      Logger->Format(LogLevel::Warn, "{0} cannot be used: there is no weapon kind {1}", *weapon.Entity,
                     weapon.Kind->Kind);
      return;
    }
    for (Step add : kind->Components) add(*weapon.Entity);
    // Removes the targeting that automatic aiming has added before the kind arrived. Also removes that of an earlier
    // vehicle, whose rays would hit the new vehicle.
    EntityExtensions::RemoveComponents<RayTargeting, AltRayTargeting>(*weapon.Entity);
    if (kind->HasOtherTargeting) {
      weapon.Entity->AddComponent(std::make_shared<AltRayTargeting>(owner, kind->Filter(owner)));
    } else {
      weapon.Entity->AddComponent(std::make_shared<RayTargeting>(owner, kind->Filter(owner)));
    }
  }
};

/// Lets some kinds of weapons ignore vehicles that have just appeared.
class LayerMaskAssigner : public EntityLookup {
 public:
  struct WeaponNode : Node {
    Has<RayTargeting> Targeting;
    Has<WeaponKindComponent> Kind;
  };
  LayerMaskAssigner() { On<&LayerMaskAssigner::AssignMask>(); }
  // Runs whenever a weapon comes to have both components, so it also covers targeting that was
  // added elsewhere. Kinds 2, 3 and 5 get this mask; for the others the filter keeps the one it
  // has.
  void AssignMask(ComponentAddedEvent&, WeaponNode& weapon) {
    const WeaponKind* kind = FindKind(weapon.Kind->Kind);
    if (kind && kind->SeesTargetsOnly) weapon.Targeting->Filter->LayerMask = LayerMasks::SurfacesAndTargets;
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, WeaponBuilderSystem);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, LayerMaskAssigner);

}  // namespace game
