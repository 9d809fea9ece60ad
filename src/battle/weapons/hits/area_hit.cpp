/*
 * Finds out which targets an explosion reaches, reports them and pushes them. A targeting pass, an
 * activated fixed source, the end of a shell or SyntheticHitDispatch creates an AreaHitRequest,
 * which the handlers of AreaHitEvent then complete step by step. CentreOnHit sets the centre,
 * DispatchTargets sends one event per candidate, CollectTarget adds those in reach, and
 * SendResults publishes the lists. Splash takes the resulting SplashResultEvent and turns each hit
 * into an ImpactEvent.
 */
#include "battle/weapons/hits/area_hit.h"

#include "battle/teams/hostility.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/body/vehicle_colliders.h"
#include "battle/vehicle/bot_brain.h"
#include "battle/vehicle/collision_layers.h"
#include "battle/vehicle/contacts/entity_link.h"
#include "battle/vehicle/safe_physics.h"
#include "battle/weapons/combat_math.h"
#include "battle/weapons/firing/module_activation.h"
#include "battle/weapons/hits/impact_event.h"
#include "battle/weapons/hits/synthetic_hit.h"
#include "battle/weapons/projectiles/projectile_events.h"
#include "battle/weapons/projectiles/projectile_state.h"
#include "battle/weapons/weapon_settings.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "services/boot/engine_access.h"
#include "services/math/game_layers.h"
#include "services/math/math_util.h"

namespace game {

REGISTER(FixedSurfaceComponent);
REGISTER(SplashResultEvent);

namespace {

/// Adds the entity's model and the parts that rays can hit to a list.
void HideFromRays(const IEntity& entity, std::vector<Ref<GameObject>>& list) {
  if (auto* model = entity.TryGetComponentOf<SceneObjectComponent>()) list.push_back(model->GameObject);
  if (auto* colliders = entity.TryGetComponentOf<BodyCollidersComponent>()) {
    list.insert(list.end(), colliders->NamedPartObjects.begin(), colliders->NamedPartObjects.end());
  }
}

}  // namespace

void AreaHitRequest::Exclude(IEntity& entity) {
  // Only one entity is excluded at a time, so a second call replaces the first. The ignore list
  // keeps growing, because it also holds the targets that are already collected.
  Excluded = {};
  Excluded.Add(entity.Share());
  HideFromRays(entity, IgnoreList);
}

void AreaHitRequest::SetCentre(const Vector3& point) {
  Centre = point;
  // The flag is needed because a centre at the origin of the world is a valid place and cannot
  // mean "not set".
  hasCentre = true;
}

std::string AreaHitRequest::ToText() const {
  auto list = [](const std::vector<HitSnapshot>& hits) {
    std::string text;
    for (const HitSnapshot& hit : hits) (text += text.empty() ? "" : ", ") += hit.ToText();
    return text;
  };
  return FormatText("direct hits: {0}; {1}; centre {2} {3} {4}; in reach: {5}", list(HitList),
                    Hit ? Hit->ToText() : "no surface", Centre.X, Centre.Y, Centre.Z, list(Collected));
}

namespace {

/// Finds the targets that explosions reach without an obstacle in between.
class AreaHit : public EntityLookup {
 public:
  struct SourceNode : Node {
    Has<AreaRadius> Area;
  };
  struct TargetNode : Node {
    Has<TargetMarkerComponent> IsTarget;
    Has<BodyCollidersComponent> Colliders;
    Has<RigidbodyComponent> Body;
  };
  struct FixedNode : Node {
    Has<AreaRadius> Area;
    Has<FixedSurfaceComponent> Place;
  };
  struct RayNode : SourceNode {
    // Weapons with projectiles explode where the shell ends, not at the moment when the targeting
    // pass finishes.
    Lacks<ProjectileSettings> HitsAtOnce;
  };
  struct ShellNode : Node {
    Has<ProjectileState> State;
    Has<ShotSource> Source;
  };
  struct VehicleNode : Node {
    Has<RigidbodyComponent> Body;

    bool IsDrivenHere() const { return BotBrain::IsDrivenHere(*Entity); }
  };
  AreaHit() {
    On<&AreaHit::RequestFromPass>();
    On<&AreaHit::RequestAtSurface>();
    On<&AreaHit::RequestFromShellOnSurface>();
    On<&AreaHit::RequestFromShellOnTarget>();
    On<&AreaHit::CentreOnHit>();
    // Needs the centre and the excluded target that CentreOnHit writes into the request.
    On<&AreaHit::DispatchTargets>().After<&AreaHit::CentreOnHit>();
    On<&AreaHit::CollectTarget>();
    // Late, so that the collected targets are in the request before the results are sent.
    OnLate<&AreaHit::SendResults>();
  }

  void RequestFromPass(ShotFinishedEvent& event, RayNode& source) {
    const RayTargetingResult* best = event.Data->Best;
    // A shot that hits neither a target nor a surface causes no explosion.
    if (!best || !best->HasAnyHit()) return;
    Explode({SnapshotMapper::MapAll(best->TargetHits), best->StaticHit, *source.Entity});
  }
  void RequestAtSurface(ActivationSignal&, FixedNode& source) { Explode({{}, source.Place->Surface, *source.Entity}); }

  void RequestFromShellOnSurface(ProjectileSurfaceEvent& end, ShellNode& shell,
                                 Joined<VehicleGroupComponent, VehicleNode> shooter,
                                 Each<Joined<VehicleGroupComponent, SourceNode>> weapon) {
    if (shooter->IsDrivenHere()) Explode(shell, *weapon, end.Point, {});
  }
  void RequestFromShellOnTarget(ProjectileTargetEvent& end, ShellNode& shell,
                                Joined<VehicleGroupComponent, VehicleNode> shooter,
                                Each<Joined<VehicleGroupComponent, SourceNode>> weapon) {
    if (!shooter->IsDrivenHere()) return;
    std::vector<HitSnapshot> hits;
    // A target without a body gives no direct hit, but the shell still explodes at its end point.
    if (auto* body = end.Target->TryGetComponentOf<RigidbodyComponent>()) {
      const Ref<GameObject> object = body->Rigidbody->GetGameObject();
      // The point is stored relative to the target's object, and CentreOnHit converts it back to
      // world space with the pose that the object has then.
      hits.push_back({.Entity = end.Target,
                      .Owner = end.Target,
                      .Point = MathUtil::InverseTransformPoint(end.Point, object),
                      .Position = body->Rigidbody->Position(),
                      .Distance = shell.State->Travelled,
                      .Direction = shell.State->Direction});
    }
    Explode(shell, *weapon, end.Point, std::move(hits));
  }

  /// Places the explosion at the target that was hit directly, and excludes this target. Without a direct hit, places
  /// the explosion just above the surface.
  void CentreOnHit(AreaHitEvent& event, SourceNode&) {
    AreaHitRequest& request = *event.Request;
    if (!request.HitList.empty()) {
      const HitSnapshot& hit = request.HitList.front();
      if (auto* body = hit.Entity->TryGetComponentOf<RigidbodyComponent>()) {
        request.SetCentre(MathUtil::TransformPoint(hit.Point, body->Rigidbody->GetGameObject()));
        request.Exclude(*hit.Entity);
        return;
      }
    }
    // The small distance keeps the rays from starting in the surface itself. For ground at height
    // 2 with an upward normal, the centre is at 2.01.
    if (request.Hit) request.SetCentre(request.Hit->Point + request.Hit->Normal * 0.01f);
  }

  void DispatchTargets(AreaHitEvent& event, SourceNode& source, All<NodeList<TargetNode>> targets) {
    AreaHitRequest& request = *event.Request;
    // Without a direct hit on a body and without a surface there is no place to measure from, so
    // no target is tested.
    if (!request.HasCentre()) return;
    for (TargetNode& target : targets) {
      if (request.Excluded.Contains(target.Entity->Share())) continue;
      AreaHitTargetEvent collect(request);
      NewEvent(collect).AttachNode(source).AttachNode(target).Schedule();
    }
  }

  void CollectTarget(AreaHitTargetEvent& event, SourceNode& source, TargetNode& target) {
    AreaHitRequest& request = *event.Request;
    const Rigidbody& body = *target.Body->Rigidbody;
    const Ref<BoxCollider>& box = target.Colliders->BoundsCollider;
    if (!box) return;
    const Transform& pose = *box->GetTransform();
    const Vector3 place = body.GetTransform()->Position(), middle = box->Bounds().Center;
    // For a collider that is 4 long, this is 1, so the two outer points lie halfway between the
    // middle and the ends.
    const Vector3 quarter = pose.Forward() * (Vector3(box->Size).Z / 4);
    const std::array points{place + pose.Up() * source.Area->TargetHeight, middle, middle - quarter, middle + quarter,
                            place};
    auto isSeen = [&](const Vector3& point) { return IsVisible(request, point, source.Area->Radius, *target.Entity); };
    // One visible point of the five is enough, so a target that is partly behind a wall still
    // counts.
    if (std::none_of(points.begin(), points.end(), isSeen)) return;

    // Measured to the position of the body, not to the visible point, so the distance can exceed
    // the radius. With a radius of 10, a point seen at 9.5 can belong to a body at 11.
    const Vector3 way = body.Position() - request.Centre;
    request.Collected.push_back({.Entity = target.Entity->Share(),
                                 .Owner = source.Entity->Share(),
                                 .Point = {},
                                 .Position = body.Position(),
                                 .Distance = way.Magnitude(),
                                 .Direction = way.Normalized()});
    // A target that is already collected no longer blocks the rays to the targets tested after it.
    HideFromRays(*target.Entity, request.IgnoreList);
  }

  // The notices go out on each client that handles the explosion, before the check of who controls
  // the vehicle. A source without a vehicle passes that check and sends its result too.
  void SendResults(AreaHitEvent& event, SourceNode& source,
                   Joined<VehicleGroupComponent, Optional<VehicleNode>> vehicle) {
    AreaHitRequest& request = *event.Request;
    if (request.HasCentre()) {
      AreaHitResolvedEvent resolved(request);
      ScheduleEvent(resolved, *request.Source);
    }
    if (!request.HitList.empty()) {
      DirectHitNotice notice(request, request.HitList.front().Point);
      NewEvent(notice).Attach(request.HitList.front().Entity).Schedule();
    } else {
      NoDirectHitNotice notice(request);
      ScheduleEventOnNode(notice, source);
    }
    if (vehicle && !vehicle->IsDrivenHere()) return;  // the client that controls the vehicle sends the hits
    SplashResultEvent result;
    result.HitList = request.HitList;
    result.Surface = request.Hit;
    result.SplashHits = request.Collected;
    ScheduleEventOnNode(result, source);
  }

 private:
  void Explode(AreaHitRequest request) {
    AreaHitEvent explosion(request);
    ScheduleEvent(explosion, *request.Source);
  }
  void Explode(const ShellNode& shell, SourceNode& weapon, const Vector3& point, std::vector<HitSnapshot> hits) {
    if (weapon.Entity->Id() != shell.Source->Value) return;  // another gun of the vehicle has fired the shell
    // Takes the reversed flight direction as the normal, so CentreOnHit moves the centre back
    // towards where the shell came from.
    Explode({std::move(hits), StaticHit{point, -shell.State->Direction}, *weapon.Entity});
  }

  static bool IsVisible(const AreaHitRequest& request, const Vector3& point, float radius, const IEntity& target) {
    if (!PhysicsUtil::IsValidVectorLogged(request.Centre) || !PhysicsUtil::IsValidVectorLogged(point)) return false;
    // Hides the ignored objects for as long as this variable exists, so it must be created before
    // IsObstructed casts its ray.
    const LayerOverride hidden(request.IgnoreList);
    // Compares the distance first, which saves the ray for points out of reach.
    return Vector3::Distance(request.Centre, point) <= radius && !IsObstructed(request.Centre, point, target);
  }
  /// Whether anything except the target itself is between the explosion and the point.
  static bool IsObstructed(const Vector3& centre, const Vector3& point, const IEntity& target) {
    RaycastHit hit;
    const Vector3 way = point - centre;
    // The ray ends at the point, so obstacles behind it do not count.
    if (!Physics::Raycast(centre, way, hit, way.Magnitude(), LayerMasks::SurfacesAndTargets)) return false;
    Ref<Rigidbody> body = hit.Rigidbody();
    Ref<EntityLink> link = body ? body->GetComponent<EntityLink>() : Ref<EntityLink>();
    // A collider without a link to an entity, such as a wall, is always an obstacle.
    return !link || link->Entity.get() != &target;
  }
};

/// Pushes the targets of an explosion.
class Splash : public CombatMath {
 public:
  struct WeaponNode : Node {
    Has<ImpactStrength> Strength;
    Has<SplashSettings> Settings;
  };
  struct ShooterNode : Node {
    Has<RigidbodyComponent> Body;
  };
  Splash() { On<&Splash::Apply>(); }

  void Apply(SplashResultEvent& event, WeaponNode& weapon, Joined<VehicleGroupComponent, ShooterNode> shooter) {
    if (event.SplashHits.empty()) return;
    float share = 1;
    auto* range = weapon.Entity->TryGetComponentOf<RangeFalloff>();
    // The falloff over the range needs the place of the explosion. Without a surface or a direct
    // hit, or without RangeFalloff, the share stays 1.
    if (range && (event.Surface || !event.HitList.empty())) {
      const Vector3 blast = event.Surface ? event.Surface->Point : event.HitList.front().Position;
      share = SplashFalloff(Vector3::Distance(shooter->Body->Rigidbody->Position(), blast), *range);
    }
    for (const HitSnapshot& hit : event.SplashHits) {
      const float factor = FactorAt(hit.Distance, *weapon.Settings);
      // The range share weakens the force only, while the event carries the factor of the radius
      // alone.
      ImpactEvent push(hit.Point, ImpactForce(hit, weapon.Strength->Impulse, share * factor), factor);
      NewEvent(push).AttachNode(weapon).Attach(hit.Entity).Schedule();
    }
  }

 private:
  // Falls in a straight line from 100 percent at MinRadius to MinPercent at MaxRadius, and is 0
  // beyond. With radii of 2 and 10, a minimum of 20 percent and a distance of 6, the result is (4
  // * 80 / 8 + 20) * 0.01 = 0.6.
  static float FactorAt(float distance, const SplashSettings& s) {
    if (distance < s.MinRadius) return 1;
    if (distance > s.MaxRadius) return 0;
    return ((s.MaxRadius - distance) * (100 - s.MinPercent) / (s.MaxRadius - s.MinRadius) + s.MinPercent) * 0.01f;
  }
};

}  // namespace

void SyntheticHitDispatch::HitAtPoint(IEntity& source, IEntity& excluded, const Vector3& point) {
  // Acts as a hit on flat ground without a direct target, so the centre is just above the point.
  // Because the hit list is empty, CentreOnHit does not replace the exclusion made below.
  AreaHitRequest request({}, StaticHit{point, Vector3::Up}, source);
  request.Exclude(excluded);
  EngineAccess::SendEvent(AreaHitEvent(request), source);
}

INSTALL("BattleInstaller.RegisterCoreSystems", 500, AreaHit);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, Splash);

}  // namespace game
