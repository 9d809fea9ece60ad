/*
 * Lets an object fire from its body at enemies around it, and turns a part of its model towards a
 * locked target. On a TargetingRequestEvent, Cast adds one ray for each suitable target, then has
 * the rays traced and the hits resolved. PoseAim works apart from this: adding or removing a
 * TargetLock switches its mode, and LateUpdate turns the part accordingly. The rays do not depend
 * on where that part points.
 */
#include "battle/weapons/firing/body_pose_shot.h"

#include "battle/teams/hostility.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/contacts/entity_link.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/combat_math.h"
#include "battle/weapons/targeting/current_target.h"
#include "battle/weapons/targeting/target_watch.h"
#include "model/groups.h"
#include "model/vehicle/companion.h"
#include "model/vehicle/model_objects.h"
#include "services/math/mend_number.h"

namespace game {

REGISTER(BodyPoseShotSettings);
REGISTER(PoseAim);

// Turns the part by at most SecondAimValue degrees per second. In Follow mode it looks at a point
// FirstAimValue above the target's position; in the other modes it returns to the rotation of its
// parent. A target that no longer exists ends Follow mode.
void PoseAim::LateUpdate() {
  if (Mode == Follow && !Target) Mode = Search;
  Transform& part = *GetTransform();
  const Vector3 way = Mode == Follow ? Target->Position() + Vector3::Up * FirstAimValue - part.Position() : Vector3();
  const Ref<Transform> parent = part.Parent();
  const Quaternion ahead = parent ? parent->Rotation() : Quaternion::Identity;
  // A zero vector has no direction to look in, so it stands for "no target" here.
  const Quaternion wanted = way == Vector3() ? ahead : Quaternion::LookRotation(way);
  const float angle = Quaternion::Angle(part.Rotation(), wanted), step = SecondAimValue * Time::DeltaTime();
  // Slerp takes a share of the way: with 90 degrees to go and a step of 3, it turns by 1/30. The
  // last step sets the wanted rotation exactly, which also avoids dividing by an angle of 0.
  part.SetRotation(angle > step ? Quaternion::Slerp(part.Rotation(), wanted, step / angle) : wanted);
}
// Measures to the same raised point that LateUpdate turns to; both must change together.
bool PoseAim::IsOnTarget() const {
  constexpr float close = 5;  // degrees
  if (Mode != Follow || !Target) return false;
  const Vector3 way = Target->Position() + Vector3::Up * FirstAimValue - GetTransform()->Position();
  return way.Magnitude() <= Range && Vector3::Angle(GetTransform()->Forward(), way) < close;
}

namespace {

/// Lets objects shoot from their own body at all enemies in range.
class BodyPoseShot : public CombatMath {
 public:
  struct ShooterNode : Node {
    Has<BodyPoseShotSettings> Settings;
    Has<RigidbodyComponent> Body;
  };
  // For shooters that have a WatcherObject; their position and direction come from its transform
  // instead of a rigidbody.
  struct WatcherNode : Node {
    Has<BodyPoseShotSettings> Settings;
    Has<WatcherObject> Body;
  };
  struct TargetNode : Node {
    Has<TargetMarkerComponent> IsTarget;
    Has<RigidbodyComponent> Body;
    Lacks<DestroyedComponent> IsAlive;
  };
  struct ModelNode : Node {
    Has<BodyPoseShotSettings> Settings;
    Has<SceneObjectComponent> Model;
  };
  struct AimNode : Node {
    Has<PoseAim> Aim;
  };
  struct AimedNode : Node {
    Has<PoseAim> Aim;
    Has<BodyPoseShotSettings> Settings;
    Has<TargetLock> Lock;
  };
  BodyPoseShot() {
    On<&BodyPoseShot::CastRays>();
    On<&BodyPoseShot::CastRaysOfWatcher>();
    On<&BodyPoseShot::LinkChild>();
    On<&BodyPoseShot::CollectMuzzles>();
    On<&BodyPoseShot::GetReady>();
    On<&BodyPoseShot::FollowTarget>();
    On<&BodyPoseShot::LoseTarget>();
  }

  void CastRays(TargetingRequestEvent& event, ShooterNode& shooter, All<NodeList<TargetNode>> targets) {
    const Rigidbody& body = *shooter.Body->Rigidbody;
    Cast(*event.Data, shooter, *shooter.Settings, body.Position(), body.GetTransform()->Forward(), targets);
  }
  void CastRaysOfWatcher(TargetingRequestEvent& event, WatcherNode& watcher, All<NodeList<TargetNode>> targets) {
    const Ref<GameObject>& body = watcher.Body->GameObject;
    if (!body) return;
    const Transform& pose = *body->GetTransform();
    Cast(*event.Data, watcher, *watcher.Settings, pose.Position(), pose.Forward(), targets);
  }

  /// Makes the shooter the owner of a part that has an EntityLink of its own.
  void LinkChild(ComponentAddedEvent&, ModelNode& shooter) {
    const Ref<Transform> model = shooter.Model->GameObject->GetTransform();
    // GetChild(0) below needs at least one child.
    if (model->ChildCount() == 0) return;
    Ref<EntityLink> link = model->GetChild(0)->GetComponentInChildren<EntityLink>(true);
    if (link) link->OwnerEntity = shooter.Entity->Share();
  }
  void CollectMuzzles(ComponentAddedEvent&, ModelNode& shooter) {
    // Clears an earlier list first, so that the new one holds only the muzzles of the present
    // model.
    shooter.Entity->RemoveComponentIfPresent<MuzzleChildren>();
    shooter.Entity->AddComponentOf<MuzzleChildren>([&](auto& children) {
      children.Muzzles = shooter.Model->GameObject->GetComponentsInChildren<MuzzlePoints>(true);
    });
  }

  void GetReady(ComponentAddedEvent&, AimNode& shooter) { shooter.Aim->Mode = PoseAim::Ready; }
  // Runs once the weapon has an aim, settings and a lock. If the target has no RigidbodyComponent,
  // the aim keeps its present mode.
  void FollowTarget(ComponentAddedEvent&, AimedNode& shooter) {
    auto* target = shooter.Lock->Target->TryGetComponentOf<RigidbodyComponent>();
    if (!target) return;
    PoseAim& aim = *shooter.Aim;
    aim.Mode = PoseAim::Follow;
    aim.Target = target->Transform();
    aim.FirstAimValue = shooter.Settings->FirstAimValue;
    // Starts from BaseValue each time, so that repeated locks do not multiply the speed again and
    // again.
    aim.SecondAimValue = aim.BaseValue * shooter.Settings->SecondAimValue;
    aim.Range = shooter.Settings->Range;
  }
  // Also clears the target, so that the aim does not keep a reference to it.
  void LoseTarget(ComponentRemovedEvent&, AimedNode& shooter) {
    shooter.Aim->Mode = PoseAim::Search;
    shooter.Aim->Target = {};
  }

 private:
  /// Casts rays at all enemies in range, from a point above `place`.
  void Cast(TargetingData& data, const Node& shooter, BodyPoseShotSettings& settings, const Vector3& place,
            const Vector3& forward, const All<NodeList<TargetNode>>& targets) {
    // The range must be mended before it is used, since it limits both the choice of targets and
    // data.Distance.
    MendNumber("the range of a weapon", settings.Range, 0, 10000, 0);
    const float range = data.Distance = settings.Range;
    const Vector3 origin = place + Vector3(0, 1.5f, 0);
    for (TargetNode& target : targets) {
      if (target.Entity == shooter.Entity) continue;
      // Leaves out targets that belong to the shooter.
      if (OwnerReferenceComponent::IsOwner(*target.Entity, *shooter.Entity)) continue;
      if (IsOfSameSide(*shooter.Entity, *target.Entity)) continue;
      const Vector3 way = target.Body->Rigidbody->WorldCenterOfMass() - origin;
      // The distance counts to the centre of mass: a target is skipped if only its edge is in
      // range.
      if (way.Magnitude() > range) continue;
      const Vector3 direction = way.Normalized();
      // Rounding can push the dot product just past 1, where acos would return NaN. The angle does
      // not exclude anything: a target straight behind gets a ray too, with an angle of about
      // 3.14.
      const float angle = std::acos(Mathf::Clamp(Vector3::Dot(forward, direction), -1, 1));  // radians
      CastRay(origin, direction, angle, data);
    }
    // The rays must be traced before their hits can be resolved, so the order of the two events
    // matters. Both carry the same data, and both are sent even if no target was in range.
    CastRaysEvent cast(data);
    ScheduleEventOnNode(cast, shooter);
    ResolveHitsEvent resolve(data);
    ScheduleEventOnNode(resolve, shooter);
  }

  /// False if the shooter has no side: it then shoots at all targets.
  static bool IsOfSameSide(const IEntity& shooter, const IEntity& target) {
    return shooter.IsInSameGroup<TeamGroupComponent>(target);
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, BodyPoseShot);

}  // namespace game
