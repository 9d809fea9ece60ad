/*
 * Leaves decals at intervals on the surface a weapon fires at. Each frame, weapons with a trigger
 * firing state are checked against the decal context of their vehicle and their current target,
 * and LastTime in the settings component limits how often a mark follows.
 */
#include "fx/hits/interval_decals.h"

#include "battle/weapons/barrels/barrel_pose.h"
#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/targeting/current_target.h"
#include "framework/system.h"
#include "model/groups.h"
#include "render/decals/decal_context.h"
#include "render/decals/decal_spawner.h"

namespace game {

REGISTER(IntervalDecalSettings);

namespace {

class IntervalTargetDecalSystem : public EntityLookup {
 public:
  struct WeaponNode : Node {
    Has<IntervalDecalSettings> Decals;
    Has<MuzzlePoints> Muzzles;
    Has<CurrentTarget> Aim;
    Has<TriggerFiringState> Fires;
  };
  struct ContextNode : Node {
    Has<DecalContext> Context;
  };

  IntervalTargetDecalSystem() { On<&IntervalTargetDecalSystem::ThrowDecal>(); }

  void ThrowDecal(FrameEvent&, WeaponNode& weapon, Joined<VehicleGroupComponent, ContextNode> owner) {
    IntervalDecalSettings& decals = *weapon.Decals;
    // Returning here leaves LastTime alone, so the first mark on a new surface need not wait for a
    // fresh interval.
    if (!owner->Context->Enabled || !weapon.Aim->Surface) return;
    // With an interval of 0.2 s and a mark at 10.0, the next comes in the first frame from 10.2
    // on. LastTime then takes the current time, so missed marks are not made up for.
    if (decals.LastTime + decals.Interval > Time::Now()) return;
    decals.LastTime = Time::Now();
    const Vector3 origin = IndexedTransformList{*weapon.Muzzles}.CurrentLocalOffset();
    DecalSpawner::Spawn(*owner->Context, decals, origin, weapon.Aim->Surface->Point - origin);
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, IntervalTargetDecalSystem);

}  // namespace game
