/*
 * Pushes a vehicle back when one of its weapons gets a BarrelDirectionEvent. The force acts
 * against the direction of the barrel and goes through MendVector before it reaches the rigidbody.
 */
#include "battle/weapons/barrels/recoil.h"

#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/safe_physics.h"
#include "battle/vehicle/turret/muzzle_points.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/hits/impact_event.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "services/math/mend_number.h"

namespace game {

REGISTER(RecoilComponent);

namespace {

/// Pushes the vehicle back with every shot, at the muzzle.
class RecoilSystem : public EntityLookup {
 public:
  static constexpr float ForceScale = 50000;  // N

  struct WeaponNode : Node {
    Has<RecoilComponent> Recoil;
    Has<MuzzlePoints> Muzzles;
    Has<SceneObjectComponent> Barrel;
  };
  struct VehicleNode : Node {
    Has<RigidbodyComponent> Body;
  };

  RecoilSystem() { On<&RecoilSystem::PushBack>(); }

  void PushBack(BarrelDirectionEvent&, WeaponNode& weapon, Joined<VehicleGroupComponent, VehicleNode> vehicle) {
    const Transform& barrel = *weapon.Barrel->GameObject->GetTransform();
    // An Impulse of 0.5 gives 25,000 N.
    Vector3 force = -barrel.Forward() * weapon.Recoil->Impulse * ForceScale;
    MendVector("the recoil", force, ImpactEvent::MostForce);
    // The local position of the muzzle is relative to the barrel, so the barrel's transform
    // converts it. The force acts at this point and not at the centre of mass, so it can also tilt
    // and turn the vehicle.
    Vector3 muzzle = barrel.TransformPoint(weapon.Muzzles->Current()->LocalPosition());
    PhysicsUtil::AddForceAtPositionSafe(*vehicle->Body->Rigidbody, force, muzzle);
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterWorldSystems", 500, RecoilSystem);

}  // namespace game
