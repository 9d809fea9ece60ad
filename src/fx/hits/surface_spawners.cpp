/*
 * Places effects at the points where shots and projectiles meet surfaces. A finished shot is
 * handled on the weapon itself, which requests an effect and turns it along the surface normal.
 * Projectile events arrive at the projectile, so the spawner is looked up on the weapons of the
 * same vehicle group.
 */
#include "fx/hits/surface_spawners.h"

#include "battle/weapons/projectiles/projectile_events.h"
#include "battle/weapons/projectiles/projectile_state.h"
#include "battle/weapons/targeting/targeting_data.h"
#include "battle/world/effects/effect_placement.h"
#include "framework/system.h"
#include "model/groups.h"

namespace game {

REGISTER(AlongAimEffectSettings);
REGISTER(SurfaceSpawnerComponent);
REGISTER(BounceSpawnerComponent);

namespace {

/// Shows effects where shots and projectiles hit surfaces.
class EffectSpawnerSystem : public EntityLookup {
 public:
  struct WeaponNode : Node {
    Has<AlongAimEffectSettings> Effect;
  };
  struct ProjectileNode : Node {
    Has<ProjectileState> Flight;
  };
  // The slot is the component type that holds the spawner. It lets one handler serve both surface
  // hits and bounces, each with its own effect.
  template <class Slot>
  struct SpawnerNode : Node {
    Has<Slot> Effect;
  };
  template <class Slot>
  using Weapons = Joined<VehicleGroupComponent, NodeList<SpawnerNode<Slot>>>;

  EffectSpawnerSystem() {
    On<&EffectSpawnerSystem::PlaceAlongAim>();
    On<&EffectSpawnerSystem::SpawnAtEventPoint<ProjectileSurfaceEvent, SurfaceSpawnerComponent>>();
    On<&EffectSpawnerSystem::SpawnAtEventPoint<ProjectileBounceEvent, BounceSpawnerComponent>>();
  }

  void PlaceAlongAim(ShotFinishedEvent& shot, WeaponNode& weapon) {
    // These checks must come before the next line, which reads the first result and its static hit
    // without testing either.
    if (!shot.Data->AnyStaticHit() || !shot.Data->FirstResultHasStaticHit()) return;
    const StaticHit& surface = *shot.Data->Results.front()->StaticHit;
    Ref<GameObject> effect = EffectPlacement::Request(*this, weapon.Effect->Prefab, weapon.Effect->Lifetime);
    if (!effect) return;
    // Moving along the normal keeps the effect in front of the surface: on flat ground at height
    // 5, a distance of 0.1 puts it at 5.1.
    EffectPlacement::Show(effect, surface.Point + surface.Normal * weapon.Effect->Distance,
                          Quaternion::LookRotation(surface.Normal));
  }

  template <class Event, class Slot>
  void SpawnAtEventPoint(Event& event, ProjectileNode&, Weapons<Slot> weapons) {
    // All guns of a vehicle have the same effect.
    if (!weapons.empty()) weapons[0].Effect->Spawner->SpawnAt(event.Point);
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, EffectSpawnerSystem);

}  // namespace game
