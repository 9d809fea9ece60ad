/*
 * Turns the turret of a destroyed vehicle into a separate physics body and mounts it again after
 * the repair. For the player's own vehicle and for bots, DetachWithKick picks a random throw and
 * puts the resulting velocities into a TurretVelocityEvent; DetachFromEvent applies such an event
 * to a wreck whose turret is still on. Both go through DetachTurret, whose TurretDetachedComponent
 * prevents a second detachment and is removed again by ReattachTurret. Independently of the
 * turret, KickHull pushes the hull of each new wreck.
 */
#include "battle/vehicle/turret/turret_detach.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/bot_brain.h"
#include "battle/vehicle/safe_physics.h"
#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "model/vehicle/model_objects.h"
#include "platform/graphics/mesh.h"
#include "services/math/game_layers.h"
#include "services/math/mend_number.h"

namespace game {

REGISTER(TurretPhysicsComponent);
REGISTER(TurretVelocityEvent);
REGISTER(KeepTurretComponent);

/// Throws a body upwards and to a random side, with a random spin.
static void Kick(Rigidbody& body, float sideways, float upMin, float upMax, float spinMin, float spinMax) {
  // Each number is drawn in its own statement, because C++ leaves the order open in which function
  // arguments are evaluated.
  float x = Random::Range(-sideways, sideways);
  float y = Random::Range(upMin, upMax);
  float z = Random::Range(-sideways, sideways);
  Vector3 axis = Random::OnUnitSphere();
  float spinX = Random::Range(spinMin, spinMax);
  float spinY = Random::Range(0.5f, 1.0f);
  float spinZ = Random::Range(spinMin, spinMax);
  // The kick is added to the present velocity, so a fast vehicle's turret keeps flying in the
  // direction of travel.
  PhysicsUtil::SetVelocitySafe(body, body.Velocity() + Vector3(x, y, z));
  PhysicsUtil::SetAngularVelocitySafe(body, body.AngularVelocity() + Vector3::Scale(axis, {spinX, spinY, spinZ}));
}

namespace {

/// Throws the turret off a destroyed vehicle, and puts it back when the vehicle is repaired.
class TurretDetachSystem : public EntityLookup {
 public:
  struct BodyNode : Node {
    Has<RigidbodyComponent> Body;
    Has<CombinedPartsComponent> Parts;
    Has<AttachedPartComponent> Turret;
    // DetachTurret adds this component, so the vehicle then no longer matches, and a second event
    // cannot detach the turret again.
    Lacks<TurretDetachedComponent> HasTurret;
  };
  struct IntactWreckNode : BodyNode {
    Has<DestroyedComponent> Destroyed;
  };
  struct OwnWreckNode : IntactWreckNode {
    Has<DriveInputComponent> Driver;
  };
  struct BotWreckNode : IntactWreckNode {
    Has<BotBrain> Driver;
  };
  struct WreckNode : Node {
    Has<RigidbodyComponent> Body;
    Has<DestroyedComponent> Destroyed;
  };
  struct RepairNode : Node {
    Has<DestroyedComponent> Destroyed;
  };
  struct MountedNode : Node {
    Has<MountPointComponent> Mount;
    Has<AttachedPartComponent> Turret;
  };

  TurretDetachSystem() {
    On<&TurretDetachSystem::DetachWithKick>();
    On<&TurretDetachSystem::DetachFromEvent>();
    On<&TurretDetachSystem::KickHull>();
    On<&TurretDetachSystem::ReattachTurret>();
  }

  void DetachWithKick(ComponentAddedEvent&, AnyOf<OwnWreckNode, BotWreckNode> vehicle) {
    Ref<Rigidbody> turret = DetachTurret(vehicle);
    // With a KeepTurretComponent, DetachTurret returns the hull's body, and this kick moves the
    // whole wreck.
    Kick(*turret, 1.5f, 2, 3, 2, 4);
    TurretVelocityEvent flight;
    // Read after the kick, so that the event carries the final velocity, including the share taken
    // over from the hull.
    flight.Velocity = turret->Velocity();
    flight.AngularVelocity = turret->AngularVelocity();
    ScheduleEventOnNode(flight, vehicle);
  }

  /// Ignores events that arrive after the vehicle has been repaired.
  void DetachFromEvent(TurretVelocityEvent& event, IntactWreckNode& vehicle) {
    MendVector("the velocity of a turret", event.Velocity, 1e3f);
    MendVector("the spin of a turret", event.AngularVelocity, 1e3f);
    Ref<Rigidbody> turret = DetachTurret(vehicle);
    PhysicsUtil::SetVelocitySafe(*turret, event.Velocity);
    PhysicsUtil::SetAngularVelocitySafe(*turret, event.AngularVelocity);
  }

  void KickHull(ComponentAddedEvent&, WreckNode& vehicle) {
    Kick(*vehicle.Body->Rigidbody, 1, 1, 3, 1, 3);
    ScheduleEventOfTypeOnNode<VehicleExplodedEvent>(vehicle);
    // SnapAfterMove answers this event by scheduling a snap, which puts the visible model at the
    // body.
    ScheduleEventOfTypeOnNode<MovementSnappedEvent>(vehicle);
  }

  void ReattachTurret(ComponentRemovedEvent&, RepairNode&, Self<MountedNode> vehicle) {
    if (!vehicle->Turret->Part) return;
    Ref<TurretPhysicsComponent> turret = vehicle->Turret->Part->GetComponent<TurretPhysicsComponent>();
    // The body becomes kinematic before it is moved to the mount, so that the simulation no longer
    // drives it.
    DisableTurretPhysics(*turret);
    Ref<Transform> transform = turret->GetTransform();
    transform->SetParent(vehicle->Mount->Mount, false);
    // The turret comes back at 0 degrees. FollowTurretYaw then turns it to the gun's yaw.
    transform->SetLocalRotation(Quaternion::Identity);
    transform->SetLocalPosition(Vector3::Zero);
    if (turret->JoiningCollider) turret->JoiningCollider->Enabled = true;
    // Comes last, because the visual smoothing takes hold of the turret again once this component
    // is gone. It is absent if the turret was kept on the wreck.
    vehicle->Entity->RemoveComponentIfPresent<TurretDetachedComponent>();
  }

 private:
  /// Detaches the turret and returns its body. If the turret must stay on the hull, returns the hull's body.
  static Ref<Rigidbody> DetachTurret(BodyNode& vehicle) {
    const Ref<Rigidbody>& hull = vehicle.Body->Rigidbody;
    if (vehicle.Entity->HasComponentOf<KeepTurretComponent>()) return hull;
    Ref<TurretPhysicsComponent> turret = vehicle.Turret->Part->GetComponent<TurretPhysicsComponent>();
    turret->GetTransform()->SetParent(vehicle.Parts->Root->GetTransform());
    turret->GetGameObject()->Layer = ObjectLayers::LostTurrets;
    // The two colliders swap roles here, and ReattachTurret swaps them back.
    if (turret->JoiningCollider) turret->JoiningCollider->Enabled = false;
    turret->TurretCollider->Enabled = true;

    Rigidbody& body = *turret->TurretBody;
    const Ref<Mesh>& mesh = turret->TurretCollider->SharedMesh;
    // The turret weighs a tenth of the hull: 200 for a hull of 2000.
    body.SetMass(hull->Mass() / 10);
    SetBoxInertia(body, mesh->Bounds().Size(), {mesh->Bounds().Center.X, mesh->Bounds().Center.Y, 0});
    body.MaxAngularVelocity = hull->MaxAngularVelocity;
    // This limits how fast the physics engine pushes overlapping bodies apart. The turret starts
    // right at its hull, and a high limit could fling it away.
    body.MaxDepenetrationVelocity = 0;
    body.AngularDamping = 2;
    body.LinearDamping = 0;
    body.Interpolation = 1;
    // Must precede the velocities below, because a kinematic body is not moved by its velocity.
    body.IsKinematic = false;
    body.DetectCollisions = true;
    // Starts with the hull's motion; the callers then add a kick or set the velocity from the
    // event.
    PhysicsUtil::SetVelocitySafe(body, hull->Velocity());
    PhysicsUtil::SetAngularVelocitySafe(body, hull->AngularVelocity());
    vehicle.Entity->AddComponentOf<TurretDetachedComponent>();
    return turret->TurretBody;
  }

  static void DisableTurretPhysics(TurretPhysicsComponent& turret) {
    turret.TurretCollider->Enabled = false;
    turret.TurretBody->IsKinematic = true;
    turret.TurretBody->DetectCollisions = false;
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, TurretDetachSystem);

}  // namespace game
