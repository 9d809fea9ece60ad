/*
 * Draws shots as particles that fly from the visible muzzle to the point where a ray from the real
 * muzzle ends. In both systems, `Setup` replaces the prefabs in the settings with copies at the
 * muzzle and then adds a marker. The shot handlers ask for that marker, so they emit from the
 * copies and not from a prefab. Each shot takes its range from `RangeOf` and its end from `EndOf`.
 * The distance to that end sets the lifetime, so a tracer disappears where the shot ends.
 */
#include "fx/weapons/tracers.h"

#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/turret/muzzle_points.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/scattered_shots.h"
#include "battle/weapons/targeting/spread_pattern.h"
#include "battle/weapons/weapon_settings.h"
#include "battle/world/effects/particle_emission.h"
#include "framework/system.h"
#include "model/groups.h"
#include "platform/physics/physics.h"
#include "render/decals/render_queue.h"
#include "services/math/game_layers.h"
#include "services/scene/scene_object_util.h"

namespace game {

REGISTER(TracerSparkSettings);
REGISTER(SingleTracerSettings);

namespace {

/// On weapons whose tracers were attached to the muzzle.
struct SpreadTracersAttachedMarker : PlainComponent {};
// `NewNode` lacks this marker, so a weapon that has it is not set up again. A second setup would
// make copies of the copies.
struct SingleTracerAttachedMarker : PlainComponent {};

// The copy hangs on the visible muzzle, so its transform later gives the start of the drawn shot.
// The ray starts at `Current()` instead.
Ref<ParticleSystem> InstantiateAtMuzzle(const MuzzlePoints& muzzles, const Ref<ParticleSystem>& prefab) {
  Ref<ParticleSystem> particles = Object::Instantiate(prefab);
  SceneObjectUtil::AttachAndReset(particles->GetTransform(), muzzles.CurrentSeen());
  return particles;
}

/// Returns the range of a weapon in metres, whatever its way of aiming.
float RangeOf(const IEntity& weapon) {
  // The first settings found decide, so the order matters for a weapon that has more than one of
  // them.
  if (auto* settings = weapon.TryGetComponentOf<BarrelShotSettings>()) return settings->Range;
  if (auto* settings = weapon.TryGetComponentOf<AimSettings>()) return settings->Range;
  if (auto* settings = weapon.TryGetComponentOf<ConeAimSettings>()) return settings->Range;
  if (auto* settings = weapon.TryGetComponentOf<DirectedShotSettings>()) return settings->Range;
  return 300;  // default for all other weapons
}

/// Returns the end of a shot. It starts at the real muzzle, but is drawn from the visible muzzle to the same end.
RaycastHit EndOf(const Vector3& muzzle, const Vector3& direction, float range) {
  RaycastHit hit;
  // On a miss only the point is filled in, and callers see from the empty collider that nothing
  // was hit. `direction` must have length 1: from the origin along (0, 0, 1) with a range of 300,
  // the shot then ends at (0, 0, 300).
  if (!Physics::Raycast(muzzle, direction, hit, range, LayerMasks::SurfacesTargetsAndGhosts)) {
    hit.Point = muzzle + direction * range;
  }
  return hit;
}

// Takes over the colour and size of the prefab. Callers add the position, velocity, lifetime and
// seed.
EmitParams ParamsOf(const ParticleSystem& particles) {
  EmitParams params;
  params.StartColor = Color32(particles.Main.StartColor.Color);
  params.StartSize = particles.Main.StartSize;
  return params;
}

/// Draws a shot of many pellets. The seed of the pattern is shared, so all players see the same pellets.
class TracerSparkSystem : public EntityLookup {
 public:
  struct NewNode : Node {
    Has<MuzzlePoints> Muzzles;
    Has<TracerSparkSettings> Settings;
    Lacks<SpreadTracersAttachedMarker> IsNew;
  };
  struct WeaponNode : Node {
    Has<MuzzlePoints> Muzzles;
    Has<TracerSparkSettings> Settings;
    Has<SpreadPattern> Pattern;
    Has<SpreadTracersAttachedMarker> IsReady;
  };

  struct VehicleNode : Node {
    Has<VehiclePartsComponent> IsVehicle;
  };

  TracerSparkSystem() {
    On<&TracerSparkSystem::Setup>();
    On<&TracerSparkSystem::OnSeededShot>();
    On<&TracerSparkSystem::OnShot>();
    On<&TracerSparkSystem::OnShotOfOthers>();
  }

  void Setup(ComponentAddedEvent&, NewNode& weapon) {
    TracerSparkSettings& settings = *weapon.Settings;
    settings.TracerParticles = InstantiateAtMuzzle(*weapon.Muzzles, settings.TracerParticles);
    settings.SparkParticles = InstantiateAtMuzzle(*weapon.Muzzles, settings.SparkParticles);
    RenderQueue::SetInChildren(settings.GetGameObject(), RenderQueue::Effects, true);
    weapon.Entity->AddComponentOf<SpreadTracersAttachedMarker>();
  }
  void OnSeededShot(StampedDirectionEvent& shot, WeaponNode& weapon) {
    // The seed must be set before `EmitTracers` generates the directions, or the pellets would
    // follow the pattern of an earlier shot.
    weapon.Pattern->Seed = shot.Frame;
    EmitTracers(shot.Direction, weapon);
  }
  // Without a stamp there is no frame to take a seed from, so the pattern keeps the seed it has.
  void OnShot(BarrelDirectionEvent& shot, ScatteredShots::Unstamped<WeaponNode>& weapon) {
    EmitTracers(shot.Direction, weapon);
  }
  // For stamped weapons on vehicles of others, the event has no frame, so the seed comes from the
  // stamp on the weapon.
  void OnShotOfOthers(BarrelDirectionEvent& shot, ScatteredShots::Stamped<WeaponNode>& weapon,
                      Joined<VehicleGroupComponent, ScatteredShots::OfOthers<VehicleNode>>) {
    weapon.Pattern->Seed = weapon.Stamp->Frame;
    EmitTracers(shot.Direction, weapon);
  }

 private:
  static void EmitTracers(const Vector3& aimDirection, WeaponNode& weapon) {
    const TracerSparkSettings& settings = *weapon.Settings;
    ParticleSystem& tracers = *settings.TracerParticles;
    const Vector3 start = tracers.GetTransform()->Position();
    const float range = RangeOf(*weapon.Entity), speed = tracers.Main.StartSpeed;
    EmitParams tracer = ParamsOf(tracers), spark = ParamsOf(*settings.SparkParticles);
    tracer.Position = start;

    // The pattern is spread around the real muzzle, so the aim is first converted to its local
    // space.
    const Transform& muzzle = *weapon.Muzzles->Current();
    const Vector3 localAim = muzzle.InverseTransformVector(aimDirection);
    for (const Vector3& direction : weapon.Pattern->GenerateDirections(muzzle.Rotation(), localAim)) {
      constexpr int randomColour = 4;
      const ParticleColor& colour = tracers.Main.StartColor;
      // In this mode each pellet gets its own colour from the gradient. In other modes the colour
      // from `ParamsOf` stays.
      if (colour.Mode == randomColour) {
        tracer.StartColor = Color32(colour.Gradient.Evaluate(Random::Range(0.0f, 1.0f)));
      }
      // The same parameters serve all pellets of the shot, so each needs a new seed to differ from
      // the one before.
      tracer.RandomSeed = ParticleEmitUtil::NewSeed();
      const RaycastHit hit = EndOf(muzzle.Position(), direction, range);
      const Vector3 way = hit.Point - start;
      tracer.Velocity = way.Normalized() * speed;
      // For example, an end 50 m away at a speed of 100 m/s gives 0.5 s. The speed must not be
      // zero.
      tracer.StartLifetime = way.Magnitude() / speed;
      if (hit.Collider) {
        spark.StartLifetime = Random::Range(settings.SparkLifetimeMin, settings.SparkLifetimeMax);
        spark.RandomSeed = ParticleEmitUtil::NewSeed();
        spark.Position = hit.Point;
        const Vector3 way = Random::OnUnitSphere();
        // A direction that points into the surface is reversed, so sparks fly off it. With the
        // normal (0, 1, 0) and the direction (0, -1, 0), the product is -1 and the spark moves up.
        spark.Velocity = way * (Vector3::Dot(hit.Normal, way) >= 0 ? settings.SparkSpeed : -settings.SparkSpeed);
        settings.SparkParticles->Emit(spark, 1);
      }
      tracers.Emit(tracer, 1);
    }
  }
};

/// Draws shots of a single projectile.
class SingleTracerSystem : public EntityLookup {
 public:
  struct NewNode : Node {
    Has<MuzzlePoints> Muzzles;
    Has<SingleTracerSettings> Settings;
    Lacks<SingleTracerAttachedMarker> IsNew;
  };
  struct WeaponNode : Node {
    Has<MuzzlePoints> Muzzles;
    Has<SingleTracerSettings> Settings;
    Has<SingleTracerAttachedMarker> IsReady;
  };

  SingleTracerSystem() {
    On<&SingleTracerSystem::Setup>();
    On<&SingleTracerSystem::EmitTracer>();
  }

  void Setup(ComponentAddedEvent&, NewNode& weapon) {
    weapon.Settings->TracerParticles = InstantiateAtMuzzle(*weapon.Muzzles, weapon.Settings->TracerParticles);
    weapon.Entity->AddComponentOf<SingleTracerAttachedMarker>();
  }

  void EmitTracer(BarrelDirectionEvent& shot, WeaponNode& weapon) {
    const Ref<ParticleSystem>& particles = weapon.Settings->TracerParticles;
    const Vector3 start = particles->GetTransform()->Position();
    const float range = RangeOf(*weapon.Entity), speed = particles->Main.StartSpeed;
    const Vector3 way = EndOf(weapon.Muzzles->Current()->Position(), shot.Direction, range).Point - start;
    EmitParams tracer = ParamsOf(*particles);
    tracer.Position = start;
    tracer.RandomSeed = ParticleEmitUtil::NewSeed();
    tracer.Velocity = way.Normalized() * speed;
    float lifetime = way.Magnitude() / speed;
    const float longest = weapon.Settings->MaxTracerLifetime;
    // For example, 60 m at 100 m/s would take 0.6 s. With a limit of 0.2 s, the speed is
    // multiplied by 3 to 300 m/s, and 0.2 s at that speed is again 60 m.
    if (lifetime > longest) {  // faster, so that the tracer still ends at the same point
      tracer.Velocity = *tracer.Velocity * (lifetime / longest);
      lifetime = longest;
    }
    tracer.StartLifetime = lifetime;
    ParticleEmitUtil::EmitOne(particles, tracer);
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, TracerSparkSystem);
INSTALL("EffectsInstaller.Install", 500, SingleTracerSystem);

}  // namespace game
