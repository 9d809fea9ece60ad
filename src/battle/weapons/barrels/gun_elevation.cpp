/*
 * Raises and lowers a gun within its limits and works out the point it aims at. On a
 * TurretSteppedEvent, Step turns the angle by keys or mouse, then derives the world direction and
 * the Moving flag from it. UpdateAimPoint handles the same event: it traces a ray along that
 * direction, keeps the result in AimPoint and copies it to PublishedAimPoint when it is news. The
 * two systems share GunElevationState, which GunElevationSystem writes and AimPointSystem only
 * reads.
 */
#include "battle/weapons/barrels/gun_elevation.h"

#include "battle/vehicle/safe_physics.h"
#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/turret/turret.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/barrels/barrel_pose.h"
#include "battle/weapons/targeting/ray_targeting.h"
#include "battle/weapons/weapon_settings.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "services/math/math_util.h"

namespace game {

REGISTER(PublishedAimPoint);

// A weapon without an ElevationDrive counts as level, even if it has a GunElevationState with
// another angle.
float GunElevationState::TiltOf(const IEntity& weapon) {
  const auto* state = weapon.HasComponentOf<ElevationDrive>() ? weapon.TryGetComponentOf<GunElevationState>() : nullptr;
  return state ? state->Angle : 0;
}
Vector3 GunElevationState::DirectionOf(const IEntity& weapon, const BarrelPose& barrel) {
  return Quaternion::AngleAxis(TiltOf(weapon), barrel.Left()) * barrel.Forward();
}

namespace {

/// Raises and lowers the player's own gun, by keys or by the mouse.
class GunElevationSystem : public EntityLookup {
 public:
  struct GunNode : Node {
    Has<ElevationDrive> Drive;
    Has<AimSettings> Limits;
    Has<GunElevationState> State;
    Has<MuzzlePoints> Muzzles;
    Has<TurretState> Turret;
    Has<SceneObjectComponent> Barrel;
  };
  struct MouseNode : Node {
    Has<MouseAimSettingsComponent> Mouse;
  };
  struct VehicleNode : Node {
    Has<MovementRevisionComponent> Revision;
  };
  GunElevationSystem() {
    On<&GunElevationSystem::Step>();
    On<&GunElevationSystem::Level>();
  }

  /// Levels the gun of a vehicle that was moved to another place.
  void Level(MovementSnappedEvent&, VehicleNode&, Each<Joined<VehicleGroupComponent, GunNode>> gun) {
    gun->State->Angle = 0;
  }

  void Step(TurretSteppedEvent& event, GunNode& gun, All<MouseNode> settings) {
    gun.Drive->Mend();
    gun.Limits->Mend();
    GunElevationState& state = *gun.State;
    // Levels the gun before Turn runs, so input in the same step already acts from angle 0.
    if (gun.Turret->CentreRequest) state.Angle = 0;
    const bool hasMoved =
        Turn(gun, settings->Mouse->MouseAimActive && gun.Turret->KeyAxis == 0, std::max(event.DeltaTime, 0.0f));
    const BarrelPose barrel(*gun.Muzzles, *gun.Barrel);
    // Needed even if the angle is unchanged, because the barrel itself turns with the turret and
    // the hull.
    state.Direction = Quaternion::AngleAxis(state.Angle, barrel.Left()) * barrel.Forward();
    state.Moving = IsMoving(*gun.Turret, *gun.Limits, state, hasMoved);
  }

 private:
  // Changes the angle by one step and returns whether the gun moved. The mouse leaves a wanted
  // turn in SecondaryAimInput, which is worked off at the speed of the gun; a key gives only a
  // direction.
  static bool Turn(GunNode& gun, bool followsMouse, float seconds) {
    TurretState& turret = *gun.Turret;
    GunElevationState& state = *gun.State;
    const float up = gun.Limits->MaxUp, down = -gun.Limits->MaxDown;
    int direction = turret.KeyAxis;
    if (followsMouse) {
      float& wanted = turret.SecondaryAimInput;
      // A value that is not finite would otherwise spread to the angle and stay there.
      if (!PhysicsUtil::IsFinite(wanted)) wanted = 0;
      direction = wanted >= 0 ? 1 : -1;
      // Cuts the wanted turn to what the limits still allow. At 15 degrees with a MaxUp of 20, a
      // wanted turn of 30 becomes 5, so no surplus has to be undone when the mouse moves back.
      wanted = Mathf::Clamp(wanted, down - state.Angle, up - state.Angle);
    } else {
      // Drops what is left of the mouse input, so that the gun does not make up for it after the
      // key is released.
      turret.SecondaryAimInput = 0;
    }

    if (direction != state.LastDirection) {  // the direction changes, so the gun accelerates from 0
      state.Speed = 0;
      state.LastDirection = direction;
      // This step only notes the new direction; the angle first changes in the next one. It still
      // counts as movement unless the direction is 0.
      return direction != 0;
    }
    // With an Acceleration of 10 and steps of 0.02 s, the speed is 0.2 after the first step and
    // 0.4 after the second. It also grows while the direction is 0, but the next key press resets
    // it.
    state.Speed = Mathf::Clamp(state.Speed + gun.Drive->Acceleration * seconds, 0, gun.Drive->MaxSpeed);
    float turn = static_cast<float>(direction) * state.Speed * seconds;
    if (followsMouse) {
      // While the aim is held, the wanted turn stays stored, and the gun follows it after the
      // release.
      if (turret.HoldAim) return false;
      const float wanted = turret.SecondaryAimInput;
      // Never turns further than wanted: if -0.5 is wanted and the speed allows -2, the gun turns
      // by -0.5. The outer limit of 0 keeps a downward step from turning the gun up.
      turn = direction > 0 ? std::min(wanted, turn) : std::min(std::max(wanted, turn), 0.0f);
      turret.SecondaryAimInput -= turn;
    }
    state.Angle = Mathf::Clamp(state.Angle + turn, down, up);
    return turn != 0;
  }

  static bool IsMoving(const TurretState& turret, const AimSettings& limits, const GunElevationState& state,
                       bool hasMoved) {
    if (TurretControl::IsRotating(turret)) return true;
    // A gun that has reached a limit counts as standing. The exact comparison works because Clamp
    // returns the limit itself.
    return hasMoved && state.Angle != limits.MaxUp && state.Angle != -limits.MaxDown;
  }
};

/// Finds the point that the player's own gun aims at. Sends the point to other players only when the gun's angle has
/// changed.
class AimPointSystem : public EntityLookup {
 public:
  struct AimingNode : Node {
    Has<GunElevationState> Gun;
    Has<AimSettings> Limits;
    Has<RayTargeting> Targeting;
    Has<MuzzlePoints> Muzzles;
    Has<SceneObjectComponent> Barrel;
  };
  struct PublishingNode : AimingNode {
    Has<AimPoint> Point;
  };
  struct GunNode : Node {
    Has<GunElevationState> Gun;
  };
  struct OwnNode : Node {
    Has<DriveInputComponent> Driver;
  };
  using Guns = Joined<VehicleGroupComponent, NodeList<GunNode>>;

  AimPointSystem() {
    On<&AimPointSystem::SetUpAimPoint>();
    On<&AimPointSystem::SetUpAimPointOfDriver>();
    On<&AimPointSystem::UpdateAimPoint>();
    On<&AimPointSystem::RemoveAimPoint>();
  }

  void SetUpAimPoint(ComponentAddedEvent&, AimingNode& weapon, Joined<VehicleGroupComponent, OwnNode>, Guns guns) {
    AddAimPoint(weapon, guns);
  }
  // Covers the other order of events: the weapon was complete before its vehicle got the
  // DriveInputComponent. The check keeps a weapon from getting a second AimPoint.
  void SetUpAimPointOfDriver(ComponentAddedEvent&, OwnNode&, Each<Joined<VehicleGroupComponent, AimingNode>> weapon,
                             Guns guns) {
    if (!weapon->Entity->HasComponentOf<AimPoint>()) AddAimPoint(*weapon, guns);
  }

  void UpdateAimPoint(TurretSteppedEvent&, PublishingNode& weapon, Guns guns) {
    AimPoint& aim = *weapon.Point;
    // The local point is renewed with every event, whether or not it is then published.
    aim.Point = TraceAimPoint(weapon);
    aim.Several = guns.size() > 1;
    auto* published = weapon.Entity->TryGetComponentOf<PublishedAimPoint>();
    if (!aim.IsPublished) {
      PublishFirst(weapon, published);
    } else if (published && IsNews(weapon, *published)) {
      Publish(weapon, *published);
      published->NotifyChanged();
    }
  }

  /// Keeps the `PublishedAimPoint` of another player's gun: only that player's client can publish it again.
  void RemoveAimPoint(ComponentRemovedEvent&, AimingNode& weapon) {
    // Only a weapon that was set up here has an AimPoint, so this tells the player's own guns from
    // the others.
    if (!weapon.Entity->HasComponentOf<AimPoint>()) return;
    weapon.Entity->RemoveComponentOf<AimPoint>();
    weapon.Entity->RemoveComponentIfPresent<PublishedAimPoint>();
  }

  static Vector3 TraceAimPoint(const Vector3& origin, const Vector3& direction, float range, RayTargeting& targeting) {
    const RayTargetingResult& ray = targeting.CastRay(origin, direction, range, LayerMasks::SurfacesAndShapes);
    // If nothing is hit, the point lies at full range: 100 m ahead for a range of 100.
    return ray.HasAnyHit() ? ray.EndPoint() : origin + direction * range;
  }

 private:
  static void AddAimPoint(const AimingNode& weapon, const Guns& guns) {
    weapon.Entity->AddComponentOf<AimPoint>([&](auto& aim) {
      aim.Point = TraceAimPoint(weapon);
      aim.Several = guns.size() > 1;
      aim.Angle = weapon.Gun->Angle;
    });
  }
  /// Publishes the first point. A weapon that is used again still has the point of its last battle.
  static void PublishFirst(PublishingNode& weapon, PublishedAimPoint* old) {
    weapon.Point->IsPublished = true;
    if (old) {
      Publish(weapon, *old);
      old->NotifyChanged();
    } else {
      weapon.Entity->AddComponentOf<PublishedAimPoint>([&](auto& aim) { Publish(weapon, aim); });
    }
  }
  static void Publish(PublishingNode& weapon, PublishedAimPoint& published) {
    // IsNews compares the gun with this angle, so it must be stored with every publication.
    weapon.Point->Angle = weapon.Gun->Angle;
    published.Point = weapon.Point->Point;
    published.Several = weapon.Point->Several;
  }
  // A change of Several is enough by itself. Otherwise both the angle and the point must differ
  // from the last publication. While the gun moves, a shift of 0.1 m is held back; once it stands,
  // the finer tolerance lets the same shift through, so others get the exact final point.
  bool IsNews(const PublishingNode& weapon, const PublishedAimPoint& published) const {
    const AimPoint& aim = *weapon.Point;
    if (published.Several != aim.Several) return true;
    const float tolerance = weapon.Gun->Moving ? movingTolerance : standingTolerance;
    return aim.Angle != weapon.Gun->Angle && !MathUtil::ApproxEqualVector(aim.Point, published.Point, tolerance);
  }

  static Vector3 TraceAimPoint(const AimingNode& weapon) {
    const BarrelPose barrel(*weapon.Muzzles, *weapon.Barrel);
    const Vector3& tilted = weapon.Gun->Direction;  // zero before the first step, and without an ElevationDrive
    // The ray starts next to the pivot and not at the muzzle, so it also finds obstacles beside
    // the barrel.
    return TraceAimPoint(barrel.AxisPoint(), tilted == Vector3::Zero ? barrel.Forward() : tilted, weapon.Limits->Range,
                         *weapon.Targeting);
  }

  const float movingTolerance = 0.25f, standingTolerance = 0.001f;  // metres on each axis
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, GunElevationSystem);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, AimPointSystem);

}  // namespace game
