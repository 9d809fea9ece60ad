#include "battle/weapons/firing/body_pose_shot.h"

#include "battle/teams/hostility.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/weapons/combat_math.h"
#include "battle/weapons/targeting/current_target.h"
#include "battle/world/entity_link.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "services/math/mend_number.h"

namespace game {

REGISTER(BodyPoseShotSettings);
REGISTER(PoseAim);

namespace {

/// Shoots from the middle of its own body at everybody of another side.
class BodyPoseShot : public CombatMath {
 public:
  struct ShooterNode : Node {
    Has<BodyPoseShotSettings> Settings;
    Has<RigidbodyComponent> Body;
  };
  struct TargetNode : Node {
    Has<TargetMarkerComponent> IsTarget;
    Has<RigidbodyComponent> Body;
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
    On<&BodyPoseShot::LinkChild>();
    On<&BodyPoseShot::CollectMuzzles>();
    On<&BodyPoseShot::GetReady>();
    On<&BodyPoseShot::FollowTarget>();
    On<&BodyPoseShot::LoseTarget>();
  }

  void CastRays(TargetingRequestEvent& event, ShooterNode& shooter, All<NodeList<TargetNode>> targets) {
    TargetingData& data = *event.Data;
    const Rigidbody& body = *shooter.Body->Rigidbody;
    MendNumber("Range", shooter.Settings->Range, 0, 10000, 0);
    const float range = data.Distance = shooter.Settings->Range;
    const Vector3 origin = body.Position() + Vector3(0, 1.5f, 0), forward = body.GetTransform()->Forward();
    for (TargetNode& target : targets) {
      if (target.Entity == shooter.Entity || IsOfSameSide(*shooter.Entity, *target.Entity)) continue;
      const Vector3 way = target.Body->Rigidbody->WorldCenterOfMass() - origin;
      if (way.Magnitude() > range) continue;
      const Vector3 direction = way.Normalized();
      const float angle = std::acos(Mathf::Clamp(Vector3::Dot(forward, direction), -1, 1));  // radians
      CastRay(origin, direction, angle, data);
    }
    CastRaysEvent cast(data);
    ScheduleEventOnNode(cast, shooter);
    ResolveHitsEvent resolve(data);
    ScheduleEventOnNode(resolve, shooter);
  }

  /// A part with a link of its own belongs to the shooter.
  void LinkChild(ComponentAddedEvent&, ModelNode& shooter) {
    const Ref<Transform> model = shooter.Model->GameObject->GetTransform();
    if (model->ChildCount() == 0) return;
    Ref<EntityLink> link = model->GetChild(0)->GetComponentInChildren<EntityLink>(true);
    if (link) link->OwnerEntity = shooter.Entity->Share();
  }
  void CollectMuzzles(ComponentAddedEvent&, ModelNode& shooter) {
    shooter.Entity->RemoveComponentIfPresent<MuzzleChildren>();
    shooter.Entity->AddComponentOf<MuzzleChildren>([&](auto& children) {
      children.Muzzles = shooter.Model->GameObject->GetComponentsInChildren<MuzzlePoints>(true);
    });
  }

  void GetReady(ComponentAddedEvent&, AimNode& shooter) { shooter.Aim->Mode = PoseAim::Ready; }
  void FollowTarget(ComponentAddedEvent&, AimedNode& shooter) {
    auto* target = shooter.Lock->Target->TryGetComponentOf<RigidbodyComponent>();
    if (!target) return;
    PoseAim& aim = *shooter.Aim;
    aim.Mode = PoseAim::Follow;
    aim.Target = target->Transform();
    aim.FirstAimValue = shooter.Settings->FirstAimValue;
    aim.SecondAimValue = aim.BaseValue * shooter.Settings->SecondAimValue;
  }
  void LoseTarget(ComponentRemovedEvent&, AimedNode& shooter) {
    shooter.Aim->Mode = PoseAim::Search;
    shooter.Aim->Target = {};
  }

 private:
  /// Who has no side shoots at everybody.
  static bool IsOfSameSide(const IEntity& shooter, const IEntity& target) {
    return shooter.IsInSameGroup<TeamGroupComponent>(target);
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, BodyPoseShot);

}  // namespace game
