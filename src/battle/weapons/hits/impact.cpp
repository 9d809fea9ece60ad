/*
 * Turns finished shots into pushes on rigidbodies. HitListSystem copies the hits of a
 * ShotFinishedEvent into a HitListEvent, HitPushSystem chooses by the weapon's settings components
 * how hard each hit pushes, and Impact applies an ImpactEvent to the body that was hit. Weapons
 * with a RecoilStrength have a second path: KeepHit stores the first target of the shot, and a
 * later ShotStrengthEvent pushes that target and kicks the shooter back. FromSingleHit therefore
 * works with whatever target the latest ShotFinishedEvent left behind.
 */
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/bot_brain.h"
#include "battle/vehicle/driving/track.h"
#include "battle/vehicle/safe_physics.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/barrels/barrel_pose.h"
#include "battle/weapons/combat_math.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/shot_power.h"
#include "battle/weapons/hits/hit_list_event.h"
#include "battle/weapons/hits/impact_event.h"
#include "battle/weapons/hits/impact_flags.h"
#include "battle/weapons/projectiles/projectile_events.h"
#include "battle/weapons/targeting/current_target.h"
#include "battle/weapons/weapon_settings.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/weapon_state.h"
#include "services/math/math_util.h"
#include "services/math/mend_number.h"

namespace game {

REGISTER(ImpactFlags);

namespace {

/// Pushes the bodies that were hit, and the shooter's own body.
class Impact : public CombatMath {
 public:
  struct VehicleNode : Node {
    Has<RigidbodyComponent> Body;
    Has<TracksComponent> Tracks;
  };
  // Lacking tracks keeps this node apart from VehicleNode, so that one impact does not push the
  // same body through both handlers.
  struct StaticBodyNode : Node {
    Has<RigidbodyComponent> Body;
    Lacks<TracksComponent> HasNoTracks;
  };
  struct RecoilNode : Node {
    Has<RecoilStrength> Recoil;
    Has<MuzzlePoints> Muzzles;
    Has<SceneObjectComponent> Barrel;
  };
  struct SingleHitNode : Node {
    Has<RecoilStrength> IsCharged;
    Has<LatestTargetResult> Latest;
    Has<ImpactStrength> Strength;
    Has<FalloffSettings> Falloff;
    Lacks<ProjectileSettings> HitsAtOnce;
  };
  Impact() {
    On<&Impact::ApplyToBody>();
    On<&Impact::ApplyToStaticBody>();
    On<&Impact::ApplyRecoil>();
    On<&Impact::FromSingleHit>();
    On<&Impact::KeepHit>();
  }

  void ApplyToBody(ImpactEvent& impact, VehicleNode& vehicle) { Push(impact, vehicle); }
  void ApplyToStaticBody(ImpactEvent& impact, StaticBodyNode& object) { Push(impact, *object.Body->Rigidbody); }

  void ApplyRecoil(ShotStrengthEvent& shot, RecoilNode& weapon, Joined<VehicleGroupComponent, VehicleNode> shooter) {
    const BarrelPose barrel(*weapon.Muzzles, *weapon.Barrel);
    // The recoil points against the barrel and acts at the muzzle instead of the centre of mass,
    // so it can tilt the vehicle as well as move it.
    Vector3 force = -barrel.Forward() * weapon.Recoil->Value * ImpactScale * shot.Scale;
    // Mended before both uses below, so that the force cancelled in the air is exactly the force
    // that was applied.
    MendVector("the recoil", force, ImpactEvent::MostForce);
    PhysicsUtil::AddForceAtPositionSafe(*shooter->Body->Rigidbody, force, barrel.MuzzleCentre());
    KeepInPlaceWhenAirborne(force, *shooter);
  }

  void KeepHit(ShotFinishedEvent& event, SingleHitNode& weapon) {
    const RayTargetingResult* best = event.Data->Best;
    // Cleared before the test, so that a shot without a target leaves nothing for FromSingleHit to
    // push.
    weapon.Latest->Target.reset();
    if (best && best->HasTargetHits()) weapon.Latest->Target = SnapshotMapper::Map(*best->TargetHits.front());
  }
  void FromSingleHit(ShotStrengthEvent& shot, SingleHitNode& weapon) {
    const std::optional<HitSnapshot>& hit = weapon.Latest->Target;
    if (!hit) return;
    // The falloff by distance enters the force and also travels in the event as its factor.
    const float factor = SplashFalloff(hit->Distance, *weapon.Falloff);
    HitImpactEvent impact(hit->Point, ImpactForce(*hit, weapon.Strength->Impulse * shot.Scale, factor), factor);
    NewEvent(impact).AttachNode(weapon).Attach(hit->Entity).Schedule();
  }

 private:
  static void Push(const ImpactEvent& impact, Rigidbody& body) {
    // The point is local to the object that was hit, so it is converted with the object's current
    // pose: the push lands on the same spot of the hull even if the target has moved since the
    // hit.
    const Vector3 place = MathUtil::TransformPoint(impact.Point(), body.GetGameObject());
    PhysicsUtil::AddForceAtPositionSafe(body, impact.Force(), place);
  }
  static void Push(const ImpactEvent& impact, VehicleNode& vehicle) {
    Push(impact, *vehicle.Body->Rigidbody);
    KeepInPlaceWhenAirborne(impact.Force(), vehicle);
  }
  /// Cancels the push of a vehicle in the air, so that the vehicle only spins.
  static void KeepInPlaceWhenAirborne(const Vector3& force, VehicleNode& vehicle) {
    auto* flags = vehicle.Entity->TryGetComponentOf<ImpactFlags>();
    if (flags && flags->NoSpinOnly) return;
    // A vehicle without any track contact counts as airborne. A force of 500 N off the centre and
    // its opposite here add up to no movement, while the turning effect of the first one remains.
    if (vehicle.Tracks->ContactCount() <= 0) PhysicsUtil::AddForceSafe(*vehicle.Body->Rigidbody, -force);
  }
};

/// Pushes the targets of a shot, on every client. The settings of the weapon decide how hard.
class HitPushSystem : public CombatMath {
 public:
  // The four weapon nodes exclude each other's settings, so a weapon matches at most one of them
  // and its targets are not pushed twice. A weapon with both FalloffSettings and PierceAttenuation
  // matches none, and this system does not push its targets.
  struct ConstantNode : Node {
    Has<ImpactStrength> Strength;
    Lacks<FalloffSettings> HasNoFalloff;
    Lacks<PierceAttenuation> DoesNotPierce;
    Lacks<ImpactRange> HasNoRange;
  };
  struct FalloffNode : Node {
    Has<ImpactStrength> Strength;
    Has<FalloffSettings> Falloff;
    Lacks<PierceAttenuation> DoesNotPierce;
    Lacks<ImpactRange> HasNoRange;
  };
  struct PierceNode : Node {
    Has<ImpactStrength> Strength;
    Has<PierceAttenuation> Attenuation;
    Lacks<FalloffSettings> HasNoFalloff;
    Lacks<ImpactRange> HasNoRange;
  };
  struct RangeNode : Node {
    Has<ImpactRange> Strength;
    Lacks<FalloffSettings> HasNoFalloff;
    Lacks<PierceAttenuation> DoesNotPierce;
  };
  struct OwnNode : Node {
    Has<DriveInputComponent> Driver;
  };
  struct BotNode : Node {
    Has<BotBrain> Driver;
  };
  HitPushSystem() {
    On<&HitPushSystem::PushConstantly>();
    On<&HitPushSystem::PushByDistance>();
    On<&HitPushSystem::PushByDistanceOnArrival>();
    On<&HitPushSystem::PushThroughRow>();
    On<&HitPushSystem::PushByStrength>();
    On<&HitPushSystem::PushByStrengthOnArrival>();
  }

  // Instant hits and projectile arrivals share this path; the factor of 1 means that distance does
  // not weaken the push.
  void PushConstantly(AnyOf<HitListEvent, ProjectileHitListEvent> report, ConstantNode& weapon) {
    report.Visit([&](auto& event) {
      for (const HitSnapshot& hit : event.Hits) ApplyImpact(*weapon.Entity, hit, weapon.Strength->Impulse, 1);
    });
  }
  void PushByDistance(HitListEvent& event, FalloffNode& weapon, Joined<VehicleGroupComponent, Optional<OwnNode>> own,
                      Joined<VehicleGroupComponent, Optional<BotNode>> bot) {
    // The optional joins find out whether the weapon's vehicle group has a driver or a bot on this
    // client. If it has neither, the push comes from here even for a weapon with a RecoilStrength.
    const bool isFiredHere = own || bot;
    // `FromSingleHit` pushes the targets of weapons with a RecoilStrength.
    if (isFiredHere && weapon.Entity->HasComponentOf<RecoilStrength>()) return;
    PushEachByDistance(event.Hits, weapon);
  }
  void PushByDistanceOnArrival(ProjectileHitListEvent& event, FalloffNode& weapon) {
    PushEachByDistance(event.Hits, weapon);
  }
  void PushThroughRow(AnyOf<HitListEvent, ProjectileHitListEvent> report, PierceNode& weapon) {
    report.Visit([&](auto& event) {
      ApplySplashImpacts(*weapon.Entity, event.Hits, weapon.Strength->Impulse, weapon.Attenuation->Percent);
    });
  }
  void PushByStrength(HitListEvent& event, RangeNode& weapon) { PushEach(event.Hits, weapon, event.Factor); }
  // Only a HitListEvent brings a factor from ReportHits, so a projectile counts with the full 1.
  void PushByStrengthOnArrival(ProjectileHitListEvent& event, RangeNode& weapon) { PushEach(event.Hits, weapon, 1); }

 private:
  void PushEachByDistance(const std::vector<HitSnapshot>& hits, FalloffNode& weapon) {
    for (const HitSnapshot& hit : hits) {
      ApplyImpact(*weapon.Entity, hit, weapon.Strength->Impulse, SplashFalloff(hit.Distance, *weapon.Falloff));
    }
  }
  void PushEach(const std::vector<HitSnapshot>& hits, RangeNode& weapon, float factor) {
    const float impulse = (weapon.Strength->Upper - weapon.Strength->Lower) * factor;
    for (const HitSnapshot& hit : hits) ApplyImpact(*weapon.Entity, hit, impulse, 1);
  }
};

/// Sends the hits of each shot to the weapon, on every client.
class HitListSystem : public EntityLookup {
 public:
  // Weapons with ProjectileSettings are left out, so the end of their shot sends no HitListEvent
  // from here.
  struct WeaponNode : Node {
    Has<WeaponKindComponent> Kind;
    Lacks<ProjectileSettings> HitsAtOnce;
  };
  HitListSystem() { On<&HitListSystem::ReportHits>(); }

  void ReportHits(ShotFinishedEvent& event, WeaponNode& weapon) {
    const RayTargetingResult* best = event.Data->Best;
    if (!best || !best->HasAnyHit()) return;
    HitListEvent report(SnapshotMapper::MapAll(best->TargetHits), best->StaticHit);
    // A weapon hits less hard when it is nearly too hot or nearly empty.
    const auto* gauge = weapon.Entity->TryGetComponentOf<WeaponGaugeValue>();
    const auto* power = weapon.Entity->TryGetComponentOf<ShotPower>();
    // A gauge at 0.8 gives a factor of 0.2. If the weapon has both components, the power replaces
    // the value from the gauge; with neither, the factor stays 0 and PushByStrength pushes with no
    // force.
    if (gauge) report.Factor = 1 - gauge->Value;
    if (power) report.Factor = power->Value;
    ScheduleEventOnNode(report, weapon);
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, Impact);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, HitPushSystem);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, HitListSystem);

}  // namespace game
