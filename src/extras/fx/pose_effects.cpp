/*
 * Shows effects for entities that have a pose and releases them when the components go.
 * PoseEffectSystem places a prefab once, by position and angles. For entities with a kind, it
 * first picks the prefab from a table and adds it as a component, which in turn leads to the
 * spawn. OrientedEffectSystem places a prefab along a direction, keeps it on the pose in each late
 * frame, and also requests effects at the point of a shot. Both remember the shown object in an
 * instance component, which the release needs.
 */
#include "extras/fx/pose_effects.h"

#include "battle/weapons/firing/fire_events.h"
#include "battle/world/effects/effect_placement.h"
#include "framework/needs/log.h"
#include "framework/system.h"
#include "platform/animation/legacy_animation.h"
#include "render/decals/render_queue.h"
#include "services/math/mend_number.h"

namespace game {

REGISTER(PointEffectComponent);
REGISTER(EffectPoseComponent);
REGISTER(OrientedPrefabComponent);
REGISTER(EffectAimPoseComponent);
REGISTER(EffectKindComponent);
REGISTER(KindPrefabsComponent);

namespace {

// Added only after a request has given an object, so an entity without a shown effect does not
// match InstanceNode and has nothing to release.
struct PoseEffectInstanceComponent : PlainComponent {
  Ref<GameObject> Instance;
};

class PoseEffectSystem : public EntityLookup {
 public:
  struct PoseNode : Node {
    Has<PosePrefabComponent> Effect;
    Has<EffectPoseComponent> Pose;
  };
  struct InstanceNode : PoseNode {
    Has<PoseEffectInstanceComponent> Shown;
  };
  struct KindNode : Node {
    Has<EffectKindComponent> Kind;
  };
  struct TableNode : Node {
    Has<KindPrefabsComponent> Prefabs;
  };

  PoseEffectSystem() {
    On<&PoseEffectSystem::SpawnAtPose>();
    On<&PoseEffectSystem::ReleasePoseEffect>();
    On<&PoseEffectSystem::SelectPrefabByKind>();
    On<&PoseEffectSystem::SelectFromNewTable>();
    On<&PoseEffectSystem::ReleaseKind>();
  }

  void SpawnAtPose(ComponentAddedEvent&, PoseNode& node) {
    if (!node.Effect->Prefab) return;
    MendVector("the place of an effect", node.Pose->Position, 100000);
    MendVector("the angles of an effect", node.Pose->EulerAngles, 1000);
    // The cast gives null if the asset is not a GameObject.
    Ref<GameObject> effect = EffectPlacement::Request(*this, dynamic_cast<GameObject*>(node.Effect->Prefab.Pointer()));
    if (!effect) return;
    EffectPlacement::Show(effect, node.Pose->Position, Quaternion::Euler(node.Pose->EulerAngles));
    if (Ref<Animation> animation = effect->GetComponent<Animation>()) {
      // A random point in the clip keeps effects that appear together from moving in step.
      animation->State(animation->Clip->Name())->NormalizedTime = Random::Value();
    }
    node.Entity->AddComponentOf<PoseEffectInstanceComponent>([&](auto& shown) { shown.Instance = effect; });
  }
  void ReleasePoseEffect(ComponentRemovedEvent&, InstanceNode& node) {
    // The exchange empties the reference first, so the entity no longer leads to the object once
    // it is released.
    EffectInstances::Release(std::exchange(node.Shown->Instance, {}));
    node.Entity->RemoveComponentIfPresent<PoseEffectInstanceComponent>();
  }

  // The entity and the table can be added in any order.
  void SelectPrefabByKind(ComponentAddedEvent&, KindNode& node, All<TableNode> table) {
    SelectPrefab(node, *table->Prefabs);
  }
  // Handles the entities whose kind was there before the table. Those that come later go through
  // SelectPrefabByKind.
  void SelectFromNewTable(ComponentAddedEvent&, TableNode& table, All<NodeList<KindNode>> nodes) {
    for (KindNode& node : nodes) SelectPrefab(node, *table.Prefabs);
  }
  void ReleaseKind(ComponentRemovedEvent&, KindNode& node) {
    // An entity without this component no longer matches InstanceNode either, so ReleasePoseEffect
    // releases the effect that is shown.
    node.Entity->RemoveComponentIfPresent<PosePrefabComponent>();
  }

 private:
  static void SelectPrefab(KindNode& node, const KindPrefabsComponent& prefabs) {
    // No value means a kind without a case, such as 5, and leads to the warning. A known kind with
    // an empty table entry still gives a value; SpawnAtPose then returns without showing anything.
    const std::optional<Ref<GameObject>> choice = Select(*node.Kind, prefabs);
    if (!choice) {
      return Log::LoggerOf<PoseEffectSystem>().Format(LogLevel::Warn, "There is no effect of kind {0} for {1}",
                                                      static_cast<int>(node.Kind->Kind), *node.Entity);
    }
    const Ref<GameObject>& prefab = *choice;
    // This component stays when the kind is removed, so a later selection may find it and only
    // replaces its prefab.
    node.Entity->AddComponentIfAbsent<SelectedPrefabComponent>();
    node.Entity->GetComponentOf<SelectedPrefabComponent>().Prefab = prefab;
    node.Entity->RemoveComponentIfPresent<PosePrefabComponent>();  // was added for the previous kind
    // A new component, unlike a changed field, raises ComponentAddedEvent and so makes SpawnAtPose
    // show the new effect. The removal must come first, as it releases the old one.
    node.Entity->AddComponentOf<PosePrefabComponent>([&](auto& effect) { effect.Prefab = prefab; });
  }
  static std::optional<Ref<GameObject>> Select(const EffectKindComponent& kind, const KindPrefabsComponent& prefabs) {
    // The letters do not follow the numbers: kind 0 takes PrefabC and kind 2 takes PrefabA.
    switch (kind.Kind) {
      case 0:
        return prefabs.PrefabC;
      case 1:
        return prefabs.PrefabB;
      case 2:
        return prefabs.PrefabA;
      case 3:
        return prefabs.PrefabD;
      case 4:
        // Only this kind looks at SubKind: 2 gives PrefabF, and every other value gives PrefabE.
        return kind.SubKind == 2 ? prefabs.PrefabF : prefabs.PrefabE;
      case 6:
        return prefabs.PrefabG;
      default:
        return std::nullopt;
    }
  }
};

struct OrientedEffectInstanceComponent : PlainComponent {
  Ref<GameObject> Instance;
};

class OrientedEffectSystem : public EntityLookup {
 public:
  struct PoseNode : Node {
    Has<EffectAimPoseComponent> Pose;
    Has<OrientedPrefabComponent> Effect;
  };
  struct InstanceNode : PoseNode {
    Has<OrientedEffectInstanceComponent> Shown;
  };
  struct PointNode : Node {
    Has<PointEffectComponent> Effect;
  };

  OrientedEffectSystem() {
    On<&OrientedEffectSystem::SpawnOriented>();
    On<&OrientedEffectSystem::FollowPose>();
    On<&OrientedEffectSystem::ReleaseOriented>();
    On<&OrientedEffectSystem::SpawnAtEventPoint>();
  }

  void SpawnOriented(ComponentAddedEvent&, PoseNode& node) {
    MendVector("the place of an effect", node.Pose->Position, 100000);
    MendVector("the direction of an effect", node.Pose->Direction, 100000);
    Ref<GameObject> effect = EffectPlacement::Request(*this, node.Effect->Prefab);
    if (!effect) return;
    EffectPlacement::Show(effect, node.Pose->Position, Quaternion::LookRotation(node.Pose->Direction));
    RenderQueue::SetInChildren(effect, RenderQueue::Effects);
    node.Entity->AddComponentOf<OrientedEffectInstanceComponent>([&](auto& shown) { shown.Instance = effect; });
  }
  // PoseEffectSystem reads the pose only at the spawn; here, later changes of the position or
  // direction also move the effect.
  void FollowPose(LateFrameEvent&, InstanceNode& node) {
    // The object may have been destroyed while its component is still on the entity.
    if (!node.Shown->Instance) return;
    node.Shown->Instance->GetTransform()->SetPose(node.Pose->Position, Quaternion::LookRotation(node.Pose->Direction));
  }
  void ReleaseOriented(ComponentRemovedEvent&, InstanceNode& node) {
    EffectInstances::Release(std::exchange(node.Shown->Instance, {}));
    node.Entity->RemoveComponentIfPresent<OrientedEffectInstanceComponent>();
  }
  // No instance component is added for this effect. Its lifetime goes along with the request, and
  // ReleaseOriented does not deal with it.
  void SpawnAtEventPoint(FireReleasedEvent& shot, PointNode& weapon) {
    EffectPlacement::RequestEffectAt(*this, shot.Position, weapon.Effect->Prefab, weapon.Effect->Lifetime);
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, PoseEffectSystem);
INSTALL("EffectsInstaller.Install", 500, OrientedEffectSystem);

}  // namespace game
