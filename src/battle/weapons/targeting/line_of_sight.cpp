/*
 * Records on a weapon whether its target is visible, hidden, or out of reach because the barrel is
 * obstructed. A `LineOfSightCheckEvent` casts up to two rays from the axis point of the barrel,
 * one to the target and one along the barrel, and leaves one of three state components on the
 * weapon. The layers and ignored objects for the ray to the target depend on who drives the
 * vehicle, and are written into `LineOfSightSettings` as soon as both the vehicle and the weapon
 * are there.
 */
#include "battle/weapons/targeting/line_of_sight.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_colliders.h"
#include "battle/vehicle/safe_physics.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/barrels/barrel_pose.h"
#include "battle/weapons/targeting/current_target.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "services/scene/entity_extensions.h"

namespace game {

REGISTER(LineOfSightSettings);

bool LineOfSight::IsTargetBlocked(const BarrelPose& barrel, int mask, const Vector3& target, const Ignored& ignored) {
  const Vector3 origin = barrel.AxisPoint(), way = target - origin;
  RaycastHit hit;
  return PhysicsUtil::RaycastIgnoring(origin, way, hit, way.Magnitude(), mask, &ignored);
}

// Starts at the axis point instead of the muzzle, so a wall that the muzzle has already passed
// through is found too. The extra 0.1 also catches a surface just in front of it: a barrel of
// length 2 is tested over 2.1.
bool LineOfSight::IsBarrelObstructed(const BarrelPose& barrel, int mask, RaycastHit& hit, const Ignored& ignored) {
  const Vector3 origin = barrel.AxisPoint(), way = barrel.MuzzlePosition() - origin;
  return PhysicsUtil::RaycastIgnoring(origin, way, hit, way.Magnitude() + 0.1f, mask, &ignored);
}

namespace {

/// Checks whether the barrel of a weapon is free, and whether its target is visible.
class LineOfSightSystem : public EntityLookup {
 public:
  struct WeaponNode : Node {
    Has<LineOfSightSettings> Settings;
    Has<MuzzlePoints> Muzzles;
    Has<SceneObjectComponent> Barrel;
  };
  struct TargetNode : Node {
    Has<BodyCollidersComponent> Colliders;
  };
  struct AimedNode : Node {
    Has<LineOfSightSettings> Settings;
    Has<CurrentTarget> Target;
  };
  // The three possible results, passed along as one group with each change of state.
  LineOfSightSystem() : states{&ClassOf<TargetVisible>(), &ClassOf<TargetBlocked>(), &ClassOf<BarrelObstructed>()} {
    On<&LineOfSightSystem::Check>();
    On<&LineOfSightSystem::Reset>();
  }

  void Check(LineOfSightCheckEvent&, WeaponNode& weapon, TargetNode& target) {
    const Ref<BoxCollider>& box = target.Colliders->BoundsCollider;
    // Without a box there is nothing to aim the ray at, and the last result stays.
    if (!box) return;
    const LineOfSightSettings& settings = *weapon.Settings;
    const BarrelPose barrel(*weapon.Muzzles, *weapon.Barrel);
    RaycastHit hit;
    // A hidden target takes precedence; the barrel is tested only when the way to the target is
    // free, and only that test fills `hit`.
    if (LineOfSight::IsTargetBlocked(barrel, settings.TargetMask, box->Bounds().Center, settings.Ignore)) {
      EntityExtensions::AddComponentOfType<TargetBlocked>(*weapon.Entity, states);
    } else if (LineOfSight::IsBarrelObstructed(barrel, settings.BarrelMask, hit, settings.Ignore)) {
      const bool isKnown = weapon.Entity->HasComponentOf<BarrelObstructed>();
      // While the barrel stays obstructed, the component already on the weapon is updated, so its
      // point and normal follow the newest hit.
      auto obstacle =
          isKnown ? weapon.Entity->ShareComponentOf<BarrelObstructed>() : std::make_shared<BarrelObstructed>();
      obstacle->Point = PhysicsUtil::LiftOffSurface(hit);
      obstacle->Normal = hit.Normal;
      obstacle->HitObject = hit.Collider->GetGameObject();
      EntityExtensions::SwitchComponent(*weapon.Entity, obstacle, states);
    } else {
      Show(*weapon.Entity);
    }
  }
  // Returns to visible when the target is removed, so that a blocked state does not outlast it.
  void Reset(ComponentRemovedEvent&, AimedNode& weapon) { Show(*weapon.Entity); }

 private:
  void Show(IEntity& weapon) { EntityExtensions::AddComponentOfType<TargetVisible>(weapon, states); }

  const EntityExtensions::Group states;
};

/// Selects what can hide targets: for the player's own weapon the visible surfaces of the map, for others the ground.
class SightMaskSystem : public EntityLookup {
 public:
  struct OwnNode : Node {
    Has<PartsShownMarker> IsThere;
    Has<DriveInputComponent> Driver;
    Has<BodyCollidersComponent> Colliders;
  };
  struct OtherNode : Node {
    Has<PartsShownMarker> IsThere;
    Lacks<DriveInputComponent> IsDrivenByOthers;
  };
  struct WeaponNode : Node {
    Has<LineOfSightSettings> Settings;
  };
  // Vehicle and weapon can appear in either order, so each kind of vehicle has one handler for its
  // own arrival and one for that of the weapon. `DriveInputComponent` decides between the kinds,
  // which exclude each other.
  SightMaskSystem() {
    On<&SightMaskSystem::SetUpOwn>();
    On<&SightMaskSystem::SetUpOther>();
    On<&SightMaskSystem::SetUpOwnWeapon>();
    On<&SightMaskSystem::SetUpOtherWeapon>();
  }
  void SetUpOwn(ComponentAddedEvent&, OwnNode& vehicle, Each<Joined<VehicleGroupComponent, WeaponNode>> weapon) {
    SetUp(*weapon, vehicle);
  }
  void SetUpOther(ComponentAddedEvent&, OtherNode&, Each<Joined<VehicleGroupComponent, WeaponNode>> weapon) {
    SetUp(*weapon);
  }
  // The settings can arrive after the vehicle.
  void SetUpOwnWeapon(ComponentAddedEvent&, WeaponNode& weapon, Joined<VehicleGroupComponent, OwnNode> vehicle) {
    SetUp(weapon, *vehicle);
  }
  // The vehicle is unnamed because it serves as a condition only: the handler runs if the weapon's
  // group has such a vehicle.
  void SetUpOtherWeapon(ComponentAddedEvent&, WeaponNode& weapon, Joined<VehicleGroupComponent, OtherNode>) {
    SetUp(weapon);
  }

 private:
  static void SetUp(WeaponNode& weapon, const OwnNode& vehicle) {
    weapon.Settings->TargetMask = LayerMasks::Surfaces;
    // The ray starts at the vehicle's own gun and could otherwise end at its own parts. The list
    // is copied, so later changes to the vehicle's parts do not show up here.
    weapon.Settings->Ignore = vehicle.Colliders->AllPartObjects;
  }
  static void SetUp(WeaponNode& weapon) {
    weapon.Settings->TargetMask = LayerMasks::Ground;
    // Drops parts that an earlier set-up may have entered.
    weapon.Settings->Ignore.clear();
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 17, LineOfSightSystem);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, SightMaskSystem);

}  // namespace game
