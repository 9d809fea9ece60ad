/*
 * Shows effects where shots land, with four systems that work independently and keep no state
 * between events. Each reacts to a weapon's HitListEvent if the weapon carries the matching
 * settings component, so a weapon with several of them shows several effects for one shot. Three
 * systems work out the place themselves through PlaceOf. HitPointEffectSystem instead forwards
 * each hit in a second event to the entity that was hit, and finishes the work there. The effects
 * themselves come from EffectPlacement, which gets a prefab and a lifetime.
 */
#include "fx/hits/hit_effects.h"

#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/turret/muzzle_points.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/hits/hit_list_event.h"
#include "battle/weapons/projectiles/projectile_events.h"
#include "battle/weapons/targeting/current_target.h"
#include "battle/world/effects/effect_placement.h"
#include "framework/system.h"
#include "model/groups.h"
#include "platform/graphics/particles.h"
#include "services/math/math_util.h"

namespace game {

REGISTER(HitEffectSettings);
REGISTER(HitMarkEffectSettings);
REGISTER(HitCentreEffectSettings);
REGISTER(HitPointEffectSettings);

namespace {

/// Returns the current position of a hit. The event has its position relative to the body that was hit.
Vector3 PlaceOf(const HitSnapshot& hit) {
  // The local point is transformed with the body's present pose, so an effect still lands on a
  // target that has moved since the shot: if the body has shifted by 3 m without turning, so has
  // the result. Without an entity, a body component or a rigidbody, the recorded world position
  // has to do.
  auto* body = hit.Entity ? hit.Entity->TryGetComponentOf<RigidbodyComponent>() : nullptr;
  return body && body->Rigidbody ? MathUtil::TransformPoint(hit.Point, body->Rigidbody->GetGameObject()) : hit.Position;
}

struct ProjectileNode : Node {
  Has<VehicleGroupComponent> Vehicle;
};

/// Shows an effect at each point that a shot hits.
class HitEffectSystem : public EntityLookup {
 public:
  struct WeaponNode : Node {
    Has<HitEffectSettings> Effect;
  };

  HitEffectSystem() {
    On<&HitEffectSystem::OnShotHits>();
    On<&HitEffectSystem::OnPointHit>();
  }

  // A shot that passes through two targets and ends on a wall gives three effects: one for each
  // entry in `Hits` and one for `Surface`. Either part may be absent.
  void OnShotHits(HitListEvent& shot, WeaponNode& weapon) {
    for (const HitSnapshot& hit : shot.Hits) Spawn(PlaceOf(hit), *weapon.Effect);
    if (shot.Surface) Spawn(shot.Surface->Point, *weapon.Effect);
  }
  // These events arrive at the projectile, which has no effect settings of its own here. They are
  // found on the weapons that share its vehicle group; if there are none, nothing is shown.
  void OnPointHit(AnyOf<ProjectileSurfaceEvent, ProjectileTargetEvent, ProjectileBounceEvent> hit, ProjectileNode&,
                  Joined<VehicleGroupComponent, NodeList<WeaponNode>> weapons) {
    if (weapons.empty()) return;
    const HitEffectSettings& effect = *weapons[0].Effect;  // all guns of a vehicle have the same effect
    hit.Visit([&](auto& event) { Spawn(event.Point, effect); });
  }

 private:
  void Spawn(const Vector3& point, const HitEffectSettings& effect) {
    EffectPlacement::RequestEffectAt(*this, point, effect.Prefab, effect.Lifetime);
  }
};

class HitMarkEffectSystem : public EntityLookup {
 public:
  struct WeaponNode : Node {
    Has<HitMarkEffectSettings> Mark;
  };

  HitMarkEffectSystem() { On<&HitMarkEffectSystem::OnShotHits>(); }

  void OnShotHits(HitListEvent& shot, WeaponNode& weapon) {
    for (const HitSnapshot& hit : shot.Hits) PlaceAt(PlaceOf(hit), *weapon.Mark);
    if (shot.Surface) PlaceAt(shot.Surface->Point, *weapon.Mark);
  }
  void PlaceAt(const Vector3& position, const HitMarkEffectSettings& mark) {
    EffectPlacement::RequestEffectAt(*this, position, mark.Prefab, mark.Lifetime);
  }
};

/// Shows one effect for a whole shot.
class HitCentreEffectSystem : public EntityLookup {
 public:
  struct WeaponNode : Node {
    Has<HitCentreEffectSettings> Effect;
  };

  HitCentreEffectSystem() { On<&HitCentreEffectSystem::OnShotHits>(); }

  void OnShotHits(HitListEvent& shot, WeaponNode& weapon) {
    const HitCentreEffectSettings& effect = *weapon.Effect;
    // Targets take precedence: if a shot hit any, the surface at its end gets no effect.
    if (!shot.Hits.empty()) {
      EffectPlacement::RequestEffectAt(*this, CentreOf(shot.Hits), effect.TargetHitsPrefab, effect.TargetHitsLifetime);
    } else if (shot.Surface) {
      EffectPlacement::RequestEffectAt(*this, shot.Surface->Point, effect.StaticHitPrefab, effect.StaticHitLifetime);
    }
  }

 private:
  static bool AreSame(const HitSnapshot& a, const HitSnapshot& b) {
    return a.Entity == b.Entity && a.Position.Equals(b.Position) && a.Point.Equals(b.Point);
  }
  // Needs at least one hit, or the division at the end would be by zero. The first hit never
  // counts as a duplicate, so a list that is not empty gives a count of at least 1. For places at
  // x = 0, 0 and 6, where the first two are the same hit, the result is 6 / 2 = 3, not 6 / 3 = 2.
  static Vector3 CentreOf(const std::vector<HitSnapshot>& hits) {  // ignores duplicate hits
    Vector3 sum;
    int count = 0;
    for (auto hit = hits.begin(); hit != hits.end(); ++hit) {
      if (std::any_of(hits.begin(), hit, [&](const HitSnapshot& earlier) { return AreSame(earlier, *hit); })) continue;
      sum += PlaceOf(*hit);
      ++count;
    }
    return sum / static_cast<float>(count);
  }
};

/// To the target of a hit: shows an effect there. The position of the hit is relative to the target's body.
struct TargetHitEffectEvent : EcsEvent {
  HitSnapshot Hit;
  Ref<GameObject> Prefab;
  Vector3 Offset, Rotation;  // `Offset` in world space, `Rotation` in degrees
  float Lifetime = 0;
};

/// Shows effects in front of the surfaces that shots hit.
class HitPointEffectSystem : public EntityLookup {
 public:
  struct WeaponNode : Node {
    Has<HitPointEffectSettings> Effect;
    Has<MuzzlePoints> Muzzles;
  };
  struct AimingNode : Node {
    Has<HitPointEffectSettings> Effect;
    Has<CurrentTarget> Aim;
  };
  struct HitNode : Node {
    Has<RigidbodyComponent> Body;
  };

  HitPointEffectSystem() {
    On<&HitPointEffectSystem::OnSurfaceHit>();
    On<&HitPointEffectSystem::OnShotHits>();
    On<&HitPointEffectSystem::OnTargetHitEffect>();
  }

  void OnSurfaceHit(BarrelDirectionEvent& shot, AimingNode& weapon) {
    const HitPointEffectSettings& effect = *weapon.Effect;
    const std::optional<StaticHit>& surface = weapon.Aim->Surface;
    if (!effect.Enabled || !surface) return;
    // The effect is moved against the shot's direction. With a `BackOffset` of 0.5, a direction of
    // (0, 0, 1) and a surface at z = 10, it appears at z = 9.5.
    SpawnOriented(surface->Point - effect.BackOffset * shot.Direction, surface->Normal, effect.Prefab, effect.Lifetime);
  }

  void OnShotHits(HitListEvent& shot, WeaponNode& weapon) {
    const HitPointEffectSettings& effect = *weapon.Effect;
    // One offset, taken from the current muzzle, serves all hits of the shot. `Enabled` is not
    // checked here, because it governs only the effect in OnSurfaceHit.
    const Vector3 back = -effect.BackOffset * weapon.Muzzles->Current()->Forward();
    for (const HitSnapshot& hit : shot.Hits) {
      if (!hit.Entity) continue;
      TargetHitEffectEvent request;
      request.Hit = hit;
      request.Prefab = effect.Prefab;
      request.Offset = back;
      request.Rotation = hit.Direction;
      request.Lifetime = effect.Lifetime;
      // Sent to the hit entity so that OnTargetHitEffect can use that entity's body. An entity
      // without a RigidbodyComponent does not match HitNode and shows nothing.
      ScheduleEvent(request, *hit.Entity);
    }
    if (shot.Surface) SpawnOriented(shot.Surface->Point + back, shot.Surface->Normal, effect.Prefab, effect.Lifetime);
  }

  void OnTargetHitEffect(TargetHitEffectEvent& request, HitNode& target) {
    // The hit's point is local to the body but the offset is in world space, so the offset may
    // only be added after the transformation.
    Vector3 point = MathUtil::TransformPoint(request.Hit.Point, target.Body->Rigidbody->GetGameObject());
    SpawnOriented(point + request.Offset, request.Rotation, request.Prefab, request.Lifetime);
  }

 private:
  void SpawnOriented(const Vector3& position, const Vector3& eulerDegrees, const Ref<GameObject>& prefab,
                     float lifetime) {
    Ref<GameObject> effect = EffectPlacement::Request(*this, prefab, lifetime);
    // Without an object from EffectPlacement, the effect is simply left out.
    if (!effect) return;
    EffectPlacement::Show(effect, position, Quaternion::Euler(eulerDegrees));
    effect->GetComponent<ParticleSystem>()->Play();
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, HitEffectSystem);
INSTALL("EffectsInstaller.Install", 500, HitMarkEffectSystem);
INSTALL("EffectsInstaller.Install", 500, HitCentreEffectSystem);
INSTALL("EffectsInstaller.Install", 500, HitPointEffectSystem);

}  // namespace game
