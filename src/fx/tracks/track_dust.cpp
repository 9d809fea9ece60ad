/*
 * Raises dust where suspension rays touch the ground, and gives vehicle bodies an impact effect
 * that uses the same surface table. Two handlers lead to Prepare, so a vehicle and the map's table
 * can appear in either order. Each frame, Emit passes both tracks of a nearby vehicle down to
 * single rays, whose countdowns live in TrackDustTimers between frames.
 */
#include "fx/tracks/track_dust.h"

#include "battle/camera/distance_check.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/driving/chassis.h"
#include "battle/vehicle/driving/track.h"
#include "battle/vehicle/safe_physics.h"
#include "framework/system.h"
#include "services/loop/game_time.h"

namespace game {

REGISTER(TrackDustTimers);

namespace {

class TrackDustSystem : public EntityLookup {
 public:
  struct NewNode : Node {
    Has<PartsShownMarker> IsThere;
    Has<BodyObjectComponent> Body;
    Has<TracksComponent> Tracks;
    Has<TrackDustTimers> Timers;
  };
  struct DustNode : Node {
    Has<DistanceCheck> Viewer;
    Has<ChassisConfigComponent> Chassis;
    Has<TracksComponent> Tracks;
    Has<TrackDustTimers> Timers;
  };
  struct TableNode : Node {
    Has<SurfaceEffectTable> Table;
  };

  TrackDustSystem() {
    On<&TrackDustSystem::Setup>();
    On<&TrackDustSystem::SetupForMap>();
    On<&TrackDustSystem::Emit>();
  }

  // Vehicles can exist before their map, and after it.
  void Setup(ComponentAddedEvent&, NewNode& vehicle, All<TableNode> surfaces) { Prepare(vehicle, *surfaces); }
  void SetupForMap(ComponentAddedEvent&, TableNode& surfaces, All<NodeList<NewNode>> vehicles) {
    for (NewNode& vehicle : vehicles) Prepare(vehicle, surfaces);
  }

  void Emit(FrameEvent&, DustNode& vehicle, All<TableNode> surfaces) {
    constexpr float reach = 30;  // metres
    if (!vehicle.Viewer->IsWithin(reach)) return;
    const float length = vehicle.Chassis->MaxRayLength;
    EmitForTrack(length, vehicle.Tracks->Left, *surfaces->Table, vehicle.Timers->Left);
    EmitForTrack(length, vehicle.Tracks->Right, *surfaces->Table, vehicle.Timers->Right);
  }

  static inline Injected<ITimeSource> Clock;

 private:
  static void Prepare(NewNode& vehicle, const TableNode& surfaces) {
    GameObject& body = *vehicle.Body->GameObject;
    // The body's prefab can already have a CollisionImpactEffect.
    Ref<CollisionImpactEffect> effect = body.GetComponent<CollisionImpactEffect>();
    if (!effect) effect = body.AddComponent<CollisionImpactEffect>();
    effect->Table = &*surfaces.Table;
    // Prepare can run again for the same vehicle, for instance when another table is added, so the
    // component is added only if absent and its effect is then set again.
    vehicle.Entity->AddComponentIfAbsent<BodyImpactComponent>();
    vehicle.Entity->GetComponentOf<BodyImpactComponent>().Effect = effect;
  }
  /// Emits dust at every second suspension ray of a track.
  static void EmitForTrack(float longest, const Track& track, const SurfaceEffectTable& table,
                           std::vector<float>& timers) {
    // Keeps one timer per ray at the same index. New timers start at 0, so a new ray can emit at
    // its first contact.
    timers.resize(track.Rays.size());
    for (std::size_t i = 0; i < timers.size(); i += 2) EmitForRay(longest, track.Rays[i], table, timers[i]);
  }
  static void EmitForRay(float longest, const SuspensionRay& ray, const SurfaceEffectTable& table, float& timer) {
    // The timer also runs down in the air. A ray that lands after a long jump therefore takes the
    // rolling branch below, not the landing branch.
    timer -= Clock->DeltaTime();
    if (!ray.HasContact) return;
    Ref<SurfaceEffectVariant> surface = table.Select(ray.Hit.Transform(), PhysicsUtil::HitTextureCoord(ray.Hit));
    if (!surface) return;
    if (timer <= 0) {
      // The rate is in emissions per second: a rate of 4 sets the timer to 0.25 s. A rate of 0
      // emits nothing and avoids the division.
      const float rate = surface->RollRate.Random();
      timer = rate > 0 ? 1 / rate : 0;
      if (rate > 0) surface->EmitImpact(ray.Hit.Point, ray.BodyPointVelocity);
    } else if (!ray.HadContact) {
      // A compression of 0.1 with a longest ray of 0.4 gives a strength of 0.25, which then scales
      // the upward speed of the dust.
      const float strength = Mathf::Clamp01(ray.Compression / longest);
      if (strength > surface->LandingThreshold) {
        surface->EmitImpact(ray.Hit.Point, Vector3::Up * (strength * surface->FullSpeed));
      }
    }
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, TrackDustSystem);

}  // namespace game
