/*
 * Creates an entity for each shot and flies it until it hits something or exceeds its range. A
 * shot event fills a `ProjectileState`, and the flight marker then starts the sweeps: one through
 * the barrel, and one in each frame. A sweep sends a targeting request and then its result. The
 * result first goes to the hit report, and after that to one of two step handlers, for straight or
 * bouncing projectiles, which move, reflect or finish the projectile. This order matters because
 * the report reads the same state that the step changes.
 */
#include "battle/weapons/projectiles/projectile.h"

#include "battle/teams/hostility.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/bot_brain.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/barrels/barrel_pose.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/projectiles/projectile_events.h"
#include "battle/weapons/targeting/ray_targeting.h"
#include "battle/weapons/weapon_settings.h"
#include "framework/engine/engine.h"
#include "framework/entities/template_registry.h"
#include "model/battle/battle.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/weapon_state.h"

namespace game {

REGISTER(ProjectileHitListEvent);

void Projectile::Launch(ProjectileState& state, const Vector3& muzzle, const Vector3& direction, float standOff,
                        const Rigidbody& shooter) {
  const Vector3 velocity = shooter.Velocity();
  // This is the part of the shooter's velocity that lies along the shot, times the frame time.
  // Driving forwards at 20 m/s with frames of 0.02 s gives 0.4 m, driving sideways gives 0, and
  // reversing gives a negative value.
  const float ahead = Vector3::Dot(velocity.Normalized(), direction) * velocity.Magnitude() * Time::SmoothDeltaTime();
  state.Position = muzzle + direction * standOff + direction * ahead;
  state.Direction = direction;
  // The first step then covers only the time since the launch.
  state.LastStepTime = Time::Now();
}

void Projectile::Step(ProjectileState& state) {
  // The time since the last step is used and not the frame time, because a bounce can leave part
  // of a frame to fly. At 100 m/s, 0.02 s gives 2 m.
  const float now = Time::Now(), way = (now - state.LastStepTime) * state.Speed;
  state.Position += state.Direction * way;
  state.Travelled += way;
  state.LastStepTime = now;
}

void Projectile::MoveTo(ProjectileState& state, const Vector3& point) {
  const Vector3 way = point - state.Position;
  // Projects the way to the point onto the flight line, so the projectile never leaves its line.
  // With a point 10 m ahead and a stand-off of 0.5 m, it moves 9.5 m. A point closer than the
  // stand-off moves it backwards. `Travelled` is left unchanged.
  const float ahead = way.Magnitude() * Vector3::Dot(state.Direction, way.Normalized());
  state.Position += state.Direction * (ahead - state.StandOff);
}

void Projectile::Reflect(ProjectileState& state, const StaticHit& surface) {
  // Uses the incoming direction to stay in front of the surface, so it has to come before the
  // direction is reflected.
  state.Position = surface.Point - state.Direction * state.StandOff;
  state.Direction = Vector3::Reflect(state.Direction, surface.Normal).Normalized();
}

void Projectile::ApplyToHit(TargetHit& hit, const ProjectileState& state) {
  // Adds the way flown before the current step: a hit at 3 m after 120 m of flight is reported at
  // 123 m.
  hit.Distance += state.Travelled;
  hit.Direction = state.Direction;
}

// Takes the front hit of the first ray that has target hits. If it returns true, the projectile is
// already finished and the caller must not move it again. If it returns false, nothing has changed
// and the caller still has to make the step.
bool Projectile::ResolveTargetHit(IEntity& projectile, ProjectileState& state, const TargetingData& data) {
  for (const RayTargetingResult* ray : data.Results) {
    if (!ray->HasTargetHits()) continue;
    const TargetHit& hit = *ray->TargetHits.front();
    MoveTo(state, hit.Point);
    // The event goes out before `Finish`, while the projectile still has its components.
    SendTargetEvent(projectile, state, hit.Entity);
    Finish(projectile);
    return true;
  }
  return false;
}

void Projectile::SendSurfaceEvent(IEntity& projectile, const ProjectileState& state) {
  ProjectileSurfaceEvent end;
  end.Point = state.Position;
  ScheduleEvent(end, projectile);
}
void Projectile::SendTargetEvent(IEntity& projectile, const ProjectileState& state,
                                 const std::shared_ptr<IEntity>& target) {
  ProjectileTargetEvent end;
  end.Point = state.Position;
  end.Target = target;
  ScheduleEvent(end, projectile);
}
void Projectile::Finish(IEntity& projectile) {
  // Without the marker, the entity no longer matches `FlyingNode`, so the sweeps stop before it is
  // deleted.
  projectile.RemoveComponentIfPresent<ProjectileFlightMarker>();
  DeleteEntity(projectile);
}

namespace {

/// The components that every projectile starts with.
struct ProjectileTemplate : IEntityTemplate {
  TemplateId Id{0x5052};
  Declares<RingSettings> Ring{DeclareOptions::AutoAdd};  // a ring without rays: projectiles cast only the central ray
  // Must exist from the start, because the launch copies its value into `ProjectileSpec`. The
  // default is 300 m.
  Declares<ProjectileRange> Range{DeclareOptions::AutoAdd};
};
void RegisterProjectileTemplate(IEngineService& engine) { engine.Templates().Register<ProjectileTemplate>(); }

/// Creates an entity for each projectile, on every client.
class ProjectileLaunchSystem : public Projectile {
 public:
  struct WeaponNode : Node {
    Has<ProjectileSettings> Settings;
    Has<WeaponKindComponent> Kind;
    Has<MuzzlePoints> Muzzles;
    Has<VehicleGroupComponent> Vehicle;
  };
  struct ShooterNode : Node {
    Has<RigidbodyComponent> Body;
  };
  static constexpr int RicochetKind = 11;
  ProjectileLaunchSystem() { On<&ProjectileLaunchSystem::LaunchProjectile>(); }

  void LaunchProjectile(BarrelDirectionEvent& shot, WeaponNode& weapon,
                        Joined<VehicleGroupComponent, ShooterNode> shooter) {
    // The negated comparison also rejects NaN, which a plain "greater than" test would let
    // through. A length of 0.95 passes, 0.85 does not.
    if (!(std::fabs(shot.Direction.Magnitude() - 1) < 0.1f)) {
      Logger->Format(LogLevel::Warn, "Shot ignored, its direction does not have the length 1: {0}", shot.Direction);
      return;
    }
    // Comes before `StandOff` and `Speed` are copied, so that the projectile gets the mended
    // values.
    weapon.Settings->Mend();
    IEntity& projectile = CreateEntityOfTemplate<ProjectileTemplate>();
    // The vehicle's group is how the sweep later finds the weapon and the driver or bot of this
    // projectile.
    projectile.JoinGroup<VehicleGroupComponent>(weapon.Vehicle->Key);

    auto state = std::make_shared<ProjectileState>();
    const float standOff = state->StandOff = weapon.Settings->StandOff;
    state->Speed = weapon.Settings->Speed;
    // Optional: without this component, the value stays 0.
    if (auto* value = weapon.Entity->TryGetComponentOf<ProjectileWeaponValue>()) state->WeaponValue = value->Value;
    projectile.AddComponentOf<ProjectileSpec>([&](auto& spec) {
      spec.StandOff = standOff;
      spec.Range = projectile.GetComponentOf<ProjectileRange>().Value;
    });
    projectile.AddComponent(std::make_shared<RayTargeting>(*shooter->Entity));
    const Vector3 muzzle = IndexedTransformList{*weapon.Muzzles}.CurrentPosition();
    Launch(*state, muzzle, shot.Direction, standOff, *shooter->Body->Rigidbody);
    projectile.AddComponent(state);
    projectile.AddComponentOf<ShotSource>([&](auto& source) { source.Value = weapon.Entity->Id(); });
    // Has to be set before the flight marker, because the result of the first sweep already
    // selects the step handler by it.
    if (weapon.Kind->Kind == RicochetKind) projectile.AddComponentOf<ProjectileBounceMarker>();
    // Completes `FlyingNode` and so triggers `CheckLaunch`, which needs the state and the source.
    // Anything that the first sweep reads must be added above.
    projectile.AddComponentOf<ProjectileFlightMarker>();
  }
};

/// Checks the path that each projectile has flown since its last step.
class ProjectileSweepSystem : public Projectile {
 public:
  struct FlyingNode : Node {
    Has<ProjectileState> State;
    Has<ProjectileRange> Range;
    Has<ShotSource> Source;
    Has<ProjectileFlightMarker> Flies;
  };
  struct WeaponNode : Node {
    Has<MuzzlePoints> Muzzles;
    Has<SceneObjectComponent> Barrel;
  };
  struct OwnNode : Node {
    Has<DriveInputComponent> Driver;
  };
  struct BotNode : Node {
    Has<BotBrain> Driver;
    // Keeps the two report handlers apart: a vehicle with both components matches only `OwnNode`,
    // and its hit is reported once.
    Lacks<DriveInputComponent> HasNoPerson;
  };
  struct BattleNode : Node {
    Has<BattleComponent> Battle;
  };
  ProjectileSweepSystem() {
    On<&ProjectileSweepSystem::CheckLaunch>();
    On<&ProjectileSweepSystem::SweepFlight>();
    On<&ProjectileSweepSystem::DirectHit>();
    On<&ProjectileSweepSystem::DirectHitOfBot>();
    On<&ProjectileSweepSystem::EndFlights>();
  }

  /// Checks the path inside the barrel, from its pivot to the start of the projectile.
  void CheckLaunch(ComponentAddedEvent&, FlyingNode& projectile,
                   Each<Joined<VehicleGroupComponent, WeaponNode>> weapon) {
    // The handler runs for each weapon in the vehicle's group, but only the one that fired may
    // sweep.
    if (weapon->Entity->Id() != projectile.Source->Value) return;
    const BarrelPose barrel(*weapon->Muzzles, *weapon->Barrel);
    const Vector3 pivot = barrel.AxisPoint();
    // Starting at the pivot finds obstacles that the muzzle already reaches into. The extra fifth
    // carries the sweep past the muzzle: for a barrel of 2 m it is 2.4 m long.
    Sweep(projectile, pivot, Vector3::Distance(barrel.MuzzlePosition(), pivot) * 1.2f);
  }

  void SweepFlight(FrameEvent&, FlyingNode& projectile) {
    const ProjectileState& state = *projectile.State;
    // Limits the last sweep to the range: with 299 m of 300 m travelled and 2 m flown, only 1 m is
    // checked. The lower limit of 0 prevents a negative length.
    const float left = std::max(0.0f, projectile.Range->Value - state.Travelled);
    const float flown = (Time::Now() - state.LastStepTime) * state.Speed;
    // Starting 0.1 m further back shifts the whole sweep, so successive ones join without a gap.
    // From 50 m with 2 m flown, it covers 49.9 to 51.9 m, and the next one starts at 51.9 m.
    Sweep(projectile, state.Position - state.Direction * 0.1f, std::min(left, flown));
  }

  // The client that fired the projectile reports its hits to the server.
  void DirectHit(TargetingResultEvent& event, FlyingNode& projectile, Joined<VehicleGroupComponent, OwnNode>) {
    ReportHit(*event.Data, projectile);
  }
  void DirectHitOfBot(TargetingResultEvent& event, FlyingNode& projectile, Joined<VehicleGroupComponent, BotNode>) {
    ReportHit(*event.Data, projectile);
  }

  /// Removes all projectiles at the end of the battle.
  void EndFlights(ComponentRemovedEvent&, BattleNode&, All<NodeList<FlyingNode>> projectiles) {
    for (FlyingNode& projectile : projectiles) Finish(*projectile.Entity);
  }

 private:
  void Sweep(FlyingNode& projectile, const Vector3& origin, float distance) {
    TargetingData& data = TargetingEngine::Pools->TakeData();
    data.Origin = origin;
    data.Direction = projectile.State->Direction;
    data.Distance = distance;
    // Request and result share the same data. The request has to go first, because the handlers of
    // the result read the hits from it.
    TargetingRequestEvent request(data);
    ScheduleEventOnNode(request, projectile);
    TargetingResultEvent result(data);
    ScheduleEventOnNode(result, projectile);
  }

  void ReportHit(const TargetingData& data, FlyingNode& projectile) {
    // A surface hit by the first ray takes precedence, as in the step handlers, so no target is
    // reported then.
    if (data.FirstResultHasStaticHit()) return;
    for (const RayTargetingResult* ray : data.Results) {
      if (!ray->HasTargetHits() || !ray->TargetHits.front()->Entity->HasComponentOf<TargetMarkerComponent>()) continue;
      TargetHit& hit = *ray->TargetHits.front();
      // Must precede the mapping below, which takes the hit's distance and direction into the
      // report.
      ApplyToHit(hit, *projectile.State);
      ProjectileHitListEvent report;
      report.Hits = {SnapshotMapper::Map(hit)};
      report.WeaponValue = projectile.State->WeaponValue;
      // Ends the loop, so a sweep reports at most one hit.
      return Send(projectile, report);
    }
  }
  /// Sends the hits to the projectile and to its weapon, because the server does not know the projectile.
  void Send(FlyingNode& projectile, ProjectileHitListEvent& report) {
    for (WeaponNode& weapon : GroupNodesOfType<VehicleGroupComponent, WeaponNode>(*projectile.Entity)) {
      // Other weapons of the same vehicle must not receive the hit.
      if (weapon.Entity->Id() != projectile.Source->Value) continue;
      NewEvent(report).AttachNode(projectile).AttachNode(weapon).Schedule();
    }
  }
};

/// Moves each projectile after the check of its path.
class ProjectileStepSystem : public Projectile {
 public:
  struct StraightNode : Node {
    Has<ProjectileState> State;
    Has<ProjectileRange> Range;
    Lacks<ProjectileBounceMarker> Stops;
  };
  ProjectileStepSystem() {
    // Runs after the reports: a step made earlier would already have increased `Travelled`, which
    // the report adds to the hit's distance, or would have deleted the projectile.
    On<&ProjectileStepSystem::StepStraight>()
        .After<&ProjectileSweepSystem::DirectHit>()
        .After<&ProjectileSweepSystem::DirectHitOfBot>();
  }

  void StepStraight(TargetingResultEvent& event, StraightNode& projectile) {
    ProjectileState& state = *projectile.State;
    if (const auto& surface = At(event.Data->Results, 0)->StaticHit) {
      // Measured before `MoveTo` changes the position.
      state.Travelled += Vector3::Distance(state.Position, surface->Point);
      MoveTo(state, surface->Point);
      SendSurfaceEvent(*projectile.Entity, state);
      Finish(*projectile.Entity);
    } else if (!ResolveTargetHit(*projectile.Entity, state, *event.Data)) {
      Step(state);
      // Checked after the step, so a projectile at 299 m that flies 2 m ends at 301 m. It ends
      // without a surface or target event.
      if (state.Travelled > projectile.Range->Value) Finish(*projectile.Entity);
    }
  }
};

/// Lets projectiles of the ricochet weapon bounce off surfaces until they reach their range.
class RicochetProjectileSystem : public Projectile {
 public:
  struct BouncingNode : Node {
    Has<ProjectileState> State;
    Has<ProjectileRange> Range;
    Has<ProjectileBounceMarker> Bounces;
  };
  RicochetProjectileSystem() {
    On<&RicochetProjectileSystem::StepBouncing>()
        .After<&ProjectileSweepSystem::DirectHit>()
        .After<&ProjectileSweepSystem::DirectHitOfBot>();
  }

  void StepBouncing(TargetingResultEvent& event, BouncingNode& projectile) {
    ProjectileState& state = *projectile.State;
    if (const auto& surface = At(event.Data->Results, 0)->StaticHit) {
      ProjectileBounceEvent bounce;
      bounce.Point = surface->Point;
      ScheduleEventOnNode(bounce, projectile);
      // Measured before `Reflect` moves the projectile. At 100 m/s, a surface 1 m ahead uses 0.01
      // s, so 0.01 s of a 0.02 s step remains for the new direction. The minimum below keeps the
      // time out of the future, which would make the next step go backwards.
      const float way = Vector3::Distance(state.Position, surface->Point);
      state.Travelled += way;
      // The rest of the way follows in the next step.
      state.LastStepTime = std::min(state.LastStepTime + way / state.Speed, Time::Now());
      Reflect(state, *surface);
    } else if (ResolveTargetHit(*projectile.Entity, state, *event.Data)) {
      // The projectile is already finished, and the range check below could finish it a second
      // time.
      return;
    } else {
      Step(state);
    }
    // Bounces count as well, so the range limits the whole path and not each straight part.
    if (state.Travelled > projectile.Range->Value) Finish(*projectile.Entity);
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterTemplatesA", 500, RegisterProjectileTemplate);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, ProjectileLaunchSystem);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, ProjectileSweepSystem);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, ProjectileStepSystem);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, RicochetProjectileSystem);

}  // namespace game
