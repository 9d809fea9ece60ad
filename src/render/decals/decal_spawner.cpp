/*
 * Turns shots into decals on the surfaces they hit. Once a vehicle's parts are shown,
 * CreateContext gives it the DecalContext that later hits need. Projectile events and hit lists
 * then lead to Spawn, which has a mesh built along the ray from the muzzle and hands it to Ageing.
 * The context is found through the vehicle group that it shares with the projectile or weapon.
 */
#include "render/decals/decal_spawner.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/weapons/barrels/barrel_pose.h"
#include "battle/weapons/hits/hit_list_event.h"
#include "battle/weapons/projectiles/projectile_events.h"
#include "framework/system.h"
#include "model/groups.h"
#include "render/decals/decal_context.h"
#include "render/decals/decal_settings.h"

namespace game {

REGISTER(DecalLimits);
REGISTER(DecalSettings);
REGISTER(ExtendedDecalSettings);

// RequestFor draws the size, and the rotation if RandomUp is set, anew for each call.
// CreateContext must have filled Ageing, since value() throws on an empty optional.
void DecalSpawner::Spawn(DecalContext& context, const DecalSettings& settings, const Vector3& origin,
                         const Vector3& direction) {
  DecalRequest request = settings.RequestFor(origin, direction);
  Ref<Mesh> mesh;
  if (!context.Generator.TryBuild(request, mesh)) return;
  context.Ageing.value().Add(mesh, settings.Material, settings.Tint, settings.Lifetime);
}

void DecalSpawner::SpawnAtTarget(const HitListEvent& hits, DecalContext& context, const DecalSettings& settings,
                                 const IndexedTransformList& source) {
  if (!hits.Surface) return;
  const Vector3 origin = source.CurrentLocalOffset();
  // The difference needs no unit length, as RequestFor normalises it.
  Spawn(context, settings, origin, hits.Surface->Point - origin);
}

namespace {

/// Adds decals of shots to the scenery. Their objects are below the root of the vehicle that fired, which never moves.
class DecalSpawnSystem : public EntityLookup {
 public:
  struct OwnerNode : Node {
    Has<CombinedPartsComponent> Parts;
    Has<DecalLimits> Limits;
    Has<PartsShownMarker> IsShown;
    // An owner that has a context no longer matches, so CreateContext does not replace one in use.
    Lacks<DecalContext> IsNew;
  };
  struct ContextNode : Node {
    Has<DecalContext> Context;
  };
  struct WeaponNode : Node {
    Has<DecalSettings> Settings;
    Has<MuzzlePoints> Muzzles;
    Lacks<ExtendedDecalSettings> HasNoPellets;  // pellets have their own system
  };
  struct ProjectileNode : Node {
    Has<VehicleGroupComponent> Shooter;
  };

  DecalSpawnSystem() {
    On<&DecalSpawnSystem::CreateContext>();
    On<&DecalSpawnSystem::OnHit>();
    On<&DecalSpawnSystem::OnHitTarget>();
  }

  void CreateContext(ComponentAddedEvent&, OwnerNode& owner) {
    owner.Entity->AddComponentOf<DecalContext>([&](DecalContext& context) {
      context.Generator.CollectColliders(*owner.Parts->Root);
      context.Ageing.emplace(owner.Parts->Root, owner.Limits->MaxCount, owner.Limits->LifetimeScale, context.Entries);
      // Read once here; OnHit and OnHitTarget look only at this copy.
      context.Enabled = owner.Limits->Enabled;
    });
  }

  void OnHit(AnyOf<ProjectileSurfaceEvent, ProjectileBounceEvent> hit, ProjectileNode&,
             Joined<VehicleGroupComponent, ContextNode> owner,
             Joined<VehicleGroupComponent, NodeList<WeaponNode>> guns) {
    if (!owner->Context->Enabled || guns.empty()) return;
    // The first weapon of the group supplies both muzzle and settings. The ray starts where the
    // muzzle is at the time of the hit, not where it was when the shot was fired.
    const Vector3 origin = IndexedTransformList{*guns[0].Muzzles}.CurrentLocalOffset();
    hit.Visit(
        [&](auto& event) { DecalSpawner::Spawn(*owner->Context, *guns[0].Settings, origin, event.Point - origin); });
  }

  void OnHitTarget(HitListEvent& hits, WeaponNode& weapon, Joined<VehicleGroupComponent, ContextNode> owner) {
    if (owner->Context->Enabled)
      DecalSpawner::SpawnAtTarget(hits, *owner->Context, *weapon.Settings, {*weapon.Muzzles});
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, DecalSpawnSystem);

}  // namespace game
