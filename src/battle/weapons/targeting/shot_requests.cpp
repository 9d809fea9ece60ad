// Each system in this file handles targeting requests for one way of aiming. It fills the targeting pass from the
// barrel and the settings, then sends the events of the pass. The pass is complete when the last event returns.

#include "battle/weapons/targeting/shot_requests.h"

#include "battle/weapons/barrels/barrel_pose.h"
#include "battle/weapons/barrels/gun_elevation.h"
#include "battle/weapons/combat_math.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/fire_states.h"
#include "battle/weapons/targeting/cone_targeting.h"
#include "battle/weapons/targeting/ray_targeting.h"
#include "battle/weapons/weapon_settings.h"
#include "model/vehicle/model_objects.h"

namespace game {

namespace {

template <class Settings>
struct AimingNode : Node {
  Has<Settings> Aim;
  Has<MuzzlePoints> Muzzles;
  Has<SceneObjectComponent> Barrel;

  BarrelPose Pose() const { return {*Muzzles, *Barrel}; }
};

class ShotRequestSystem : public CombatMath {
 protected:
  template <class Event>
  void Send(TargetingData& data, const Node& weapon) {
    Event event(data);
    ScheduleEventOnNode(event, weapon);
  }
};

/// Shoots in the direction of the barrel, from a point on the barrel.
class BarrelShotRequestSystem : public ShotRequestSystem {
 public:
  using WeaponNode = AimingNode<BarrelShotSettings>;
  BarrelShotRequestSystem() { On<&BarrelShotRequestSystem::TargetAlongBarrel>(); }

  void TargetAlongBarrel(TargetingRequestEvent& event, WeaponNode& weapon) {
    TargetingData& data = *event.Data;
    weapon.Aim->Mend();
    const BarrelPose barrel = weapon.Pose();
    data.Origin = barrel.PointAlongBarrel(weapon.Aim->BarrelFraction);
    data.Direction = barrel.Forward();
    data.Distance = weapon.Aim->Range;
    data.Extent = weapon.Aim->Extent;
    Send<CollectRaysEvent>(data, weapon);
    Send<CastRaysEvent>(data, weapon);
    Send<ResolveHitsEvent>(data, weapon);
  }
};

/// Shoots from the muzzle. If an obstacle is inside the barrel, as when two vehicles touch, shoots from the barrel's
/// pivot.
class MuzzleShotRequestSystem : public ShotRequestSystem {
 public:
  using WeaponNode = AimingNode<AimSettings>;
  MuzzleShotRequestSystem() { On<&MuzzleShotRequestSystem::TargetFromMuzzle>(); }

  void TargetFromMuzzle(TargetingRequestEvent& event, WeaponNode& weapon) {
    TargetingData& data = *event.Data;
    weapon.Aim->Mend();
    const BarrelPose barrel = weapon.Pose();
    data.Origin = IsFree(barrel, *weapon.Entity) ? barrel.MuzzlePosition() : barrel.AxisPoint();
    data.Direction = GunElevationState::DirectionOf(*weapon.Entity, barrel);
    data.Distance = weapon.Aim->Range;
    data.Extent = std::max(weapon.Aim->MaxUp, weapon.Aim->MaxDown);
    Send<CollectRaysEvent>(data, weapon);
    Send<CastRaysEvent>(data, weapon);
    Send<ResolveHitsEvent>(data, weapon);
  }

 private:
  static bool IsFree(const BarrelPose& barrel, const IEntity& weapon) {
    RayTargeting* targeting = weapon.TryGetComponentOf<RayTargeting>();
    if (!targeting) targeting = weapon.TryGetComponentOf<AltRayTargeting>();
    const Vector3 pivot = barrel.AxisPoint();
    const float length = Vector3::Distance(pivot, barrel.MuzzlePosition());
    return !targeting || !targeting->CastRay(pivot, barrel.Forward(), length).HasAnyHit();
  }
};

/// Shoots at all targets in a cone.
class ConeShotRequestSystem : public ShotRequestSystem {
 public:
  using WeaponNode = AimingNode<ConeAimSettings>;
  ConeShotRequestSystem() { On<&ConeShotRequestSystem::TargetInCone>(); }

  void TargetInCone(TargetingRequestEvent& event, WeaponNode& weapon) {
    TargetingData& data = *event.Data;
    ConeAimSettings& aim = *weapon.Aim;
    aim.Mend();
    const BarrelPose barrel = weapon.Pose();
    data.Origin = barrel.AxisPoint();
    data.Direction = barrel.Forward();
    data.Distance = aim.Range;
    data.Extent = std::max(aim.MaxUp, aim.MaxDown);

    ConeSectorRequest sectors;
    sectors.Settings = {aim.HalfWidth, aim.MaxUp, aim.MaxDown, aim.Range};
    ScheduleEventOnNode(sectors, weapon);
    ConeFanEvent fan(data);
    fan.Sectors = std::move(sectors.Sectors);
    ScheduleEventOnNode(fan, weapon);
    Send<CastRaysEvent>(data, weapon);
    Send<ResolveHitsEvent>(data, weapon);
  }
};

/// Shoots in a given direction: towards a point, or where the raised or lowered gun points.
class DirectedShotRequestSystem : public ShotRequestSystem {
 public:
  using WeaponNode = AimingNode<DirectedShotSettings>;
  struct GunNode : Node {
    Has<GunElevationState> Gun;
  };
  DirectedShotRequestSystem() {
    On<&DirectedShotRequestSystem::TargetInDirection>();
    On<&DirectedShotRequestSystem::TargetAtPoint>();
    On<&DirectedShotRequestSystem::TargetAhead>();
    On<&DirectedShotRequestSystem::Resolve>();
  }

  void TargetInDirection(DirectedShotEvent& event, WeaponNode& weapon) {
    TargetingData& data = *event.Data;
    weapon.Aim->Mend();
    data.Origin = weapon.Pose().AxisPoint();
    data.Direction = event.Direction;
    data.Distance = weapon.Aim->Range;
    Send<DirectedCastEvent>(data, weapon);
    Send<DirectedResolveEvent>(data, weapon);
  }

  void TargetAtPoint(AimPointTargetingEvent& event, WeaponNode& weapon) {
    SendDirected(*event.Data, event.Point - weapon.Pose().AxisPoint(), weapon);
  }
  void TargetAhead(TargetingRequestEvent& event, WeaponNode& weapon, Self<Optional<GunNode>> gun) {
    if (const auto* release = weapon.Entity->TryGetComponentOf<ReleasePoint>())  // shows what the shot will hit
      return SendDirected(*event.Data, release->Position - weapon.Pose().AxisPoint(), weapon);
    const bool isElevated = gun && gun->Gun->Direction != Vector3::Zero;
    SendDirected(*event.Data, isElevated ? gun->Gun->Direction : weapon.Pose().Forward(), weapon);
  }
  void Resolve(DirectedResolveEvent& event, WeaponNode& weapon) { Send<ResolveHitsEvent>(*event.Data, weapon); }

 private:
  void SendDirected(TargetingData& data, const Vector3& way, const WeaponNode& weapon) {
    DirectedShotEvent shot(data, way.Normalized());
    ScheduleEventOnNode(shot, weapon);
  }
};

/// Traces the rays of directed shots. These rays also hit the outer shapes of vehicles.
class LayeredRayCastSystem : public CombatMath {
 public:
  struct WeaponNode : Node {
    Has<RayTargeting> Targeting;
  };
  LayeredRayCastSystem() { On<&LayeredRayCastSystem::CastDirected>(); }

  void CastDirected(DirectedCastEvent& event, WeaponNode& weapon) {
    TargetingData& data = *event.Data;
    if (data.Results.empty()) CastRay(data.Origin, data.Direction, 0, data);
    weapon.Targeting->CastAll(data, LayerMasks::SurfacesAndShapes);
  }
};

/// Announces each shot and its direction, on every client.
class BarrelDirectionSystem : public EntityLookup {
 public:
  struct WeaponNode : Node {
    Has<MuzzlePoints> Muzzles;
    Has<SceneObjectComponent> Barrel;
  };
  // Late, so that the other clients get the shot's FrameStampComponent first.
  BarrelDirectionSystem() { OnLate<&BarrelDirectionSystem::AnnounceShot>(); }

  void AnnounceShot(FireEvent&, WeaponNode& weapon) {
    BarrelDirectionEvent shot;
    shot.Direction = GunElevationState::DirectionOf(*weapon.Entity, {*weapon.Muzzles, *weapon.Barrel});
    ScheduleEventOnNode(shot, weapon);
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, BarrelShotRequestSystem);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, MuzzleShotRequestSystem);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, ConeShotRequestSystem);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, DirectedShotRequestSystem);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, LayeredRayCastSystem);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, BarrelDirectionSystem);

}  // namespace game
