/*
 * Turns activation signals into hits at the place of the activated object. The presence of
 * HostileHitMarker selects the path: without it, the object explodes on a plain signal and passes
 * its owner's vehicle on; with it, the signal must also bring a vehicle, which has to be hostile.
 * Both paths end in the same dispatch call.
 */
#include "extras/battle/weapons/hits/synthetic_hits.h"

#include "battle/teams/hostility.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/weapons/firing/module_activation.h"
#include "battle/weapons/hits/area_hit.h"
#include "battle/weapons/hits/synthetic_hit.h"
#include "battle/weapons/weapon_settings.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"

namespace game {

REGISTER(HostileHitMarker);

namespace {

/// Lets objects such as mines explode at their own position.
class SyntheticHitSystem : public EntityLookup {
 public:
  struct SourceNode : Node {
    Has<AreaRadius> Area;
    Has<SceneObjectComponent> Object;
    // An object with a fixed surface does not explode through this path.
    Lacks<FixedSurfaceComponent> IsMovable;
    // Excludes what TrapNode requires, so no object matches both nodes.
    Lacks<HostileHitMarker> ExplodesAlways;
  };
  struct TrapNode : Node {
    Has<AreaRadius> Area;
    Has<SceneObjectComponent> Object;
    Has<HostileHitMarker> ExplodesForEnemies;
  };
  struct VehicleNode : Node {
    Has<TargetMarkerComponent> IsTarget;
    Has<RigidbodyComponent> Body;
  };
  SyntheticHitSystem() {
    On<&SyntheticHitSystem::ExplodeAlways>();
    On<&SyntheticHitSystem::ExplodeForEnemy>();
  }
  // The vehicle is found through the shared vehicle group, so the signal needs to name only the
  // object.
  void ExplodeAlways(ActivationSignal&, SourceNode& source, Joined<VehicleGroupComponent, VehicleNode> owner) {
    SyntheticHitDispatch::HitAtPoint(*source.Entity, *owner->Entity, PlaceOf(*source.Object));
  }
  // Here the vehicle comes with the signal and need not belong to the object's group.
  void ExplodeForEnemy(ActivationPairSignal&, TrapNode& source, VehicleNode& other) {
    // A vehicle that is not hostile leaves the object unexploded.
    if (!TeamUtil::IsHostile(*source.Entity, *other.Entity)) return;
    SyntheticHitDispatch::HitAtPoint(*source.Entity, *other.Entity, PlaceOf(*source.Object));
  }

 private:
  // Read at the moment of the explosion, so an object that has moved explodes where it is now.
  static Vector3 PlaceOf(const SceneObjectComponent& object) { return object.GameObject->GetTransform()->Position(); }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, SyntheticHitSystem);

}  // namespace game
