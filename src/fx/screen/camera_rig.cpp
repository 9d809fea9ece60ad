/*
 * Builds the battle's camera when a map appears and deletes its entity when the map goes. `SetUp`
 * finds or creates the camera's object, hangs it below a new pivot under the map, and binds it to
 * a new entity. The components of that entity lead to the pivot, the camera, the wanted pose and
 * the shake behaviour. Two more handlers link the transition settings to a camera that has them,
 * and reset the state of a transition when it ends.
 */
#include "fx/screen/camera_rig.h"

#include "battle/camera/camera_component.h"
#include "battle/camera/camera_pose.h"
#include "battle/camera/modes/camera_modes.h"
#include "battle/camera/modes/camera_transition.h"
#include "battle/camera/shake/camera_shake.h"
#include "battle/hud/score/battle_outcome.h"
#include "battle/vehicle/safe_physics.h"
#include "framework/engine/engine.h"
#include "framework/entities/template_registry.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "framework/template.h"
#include "fx/screen/battle_end_view.h"
#include "fx/screen/damage_screen.h"
#include "model/scenes/scene_request.h"
#include "model/vehicle/model_objects.h"
#include "render/camera/appearance_camera_hook.h"
#include "render/postfx/post_fx_quality.h"
#include "ui/building/component_util.h"

namespace game {

Ref<GameObject> BattleCamera::Create() {
  return GameObject::Create(std::string(Name), [](GameObject& object) {
    object.Tag = "MainCamera";
    object.GetTransform()->SetPosition({0, 25, 0});  // above the ground until a vehicle exists
    object.GetTransform()->SetEulerAngles({20, 0, 0});
    // Colour of a clear day, visible where no sky is drawn.
    object.AddComponent<Camera>()->BackgroundColor = {0.55f, 0.69f, 0.84f};
    object.AddComponent<EntityBehaviour>();
    object.AddComponent<AppearanceCameraHook>();
    PostFxQualityApplier::Equip(object);
    DamageScreenSettings::Equip(object);
    // Starts disabled, so it does not change the picture until it is switched on.
    object.AddComponent<OutcomeCameraEffect>()->SetEnabled(false);
    // Each entry is an offset and its angles. The first is 9 m behind the vehicle and 3 m up,
    // tilted down by 12 degrees. The other two stand at its sides, and their yaw turns them back
    // towards it: from x = 7, z = 7, a yaw of 225 points at the middle.
    object.AddComponent<PosePointList>()->Points = {
        {{0, 3, -9}, {12, 0, 0}}, {{7, 2.5f, 7}, {10, 225, 0}}, {{-8, 4, 2}, {20, 104, 0}}};
  });
}

namespace {

struct BattleCameraTemplate : IEntityTemplate {
  TemplateId Id{0x4243};
};
// `SetUp` creates its entity from this template, so the template has its own registration step,
// apart from the systems.
void RegisterCameraTemplate(IEngineService& engine) { engine.Templates().Register<BattleCameraTemplate>(); }

/// Turns the scene's camera into the battle's camera.
class CameraRigSystem : public EntityLookup {
 public:
  struct MapNode : Node {
    Has<MapRootComponent> Map;
    Has<SceneObjectComponent> Scene;
  };
  struct RigNode : Node {
    Has<CameraPivotComponent> Pivot;
  };
  struct LinksNode : Node {
    Has<CameraPivotComponent> Pivot;
    Has<CameraTransitionLinks> Settings;
  };
  struct FlightNode : Node {
    Has<TransitionMarker> Mode;
    Has<CameraTransitionState> State;
  };

  CameraRigSystem() {
    On<&CameraRigSystem::SetUp>();
    On<&CameraRigSystem::TakeDown>();
    On<&CameraRigSystem::LinkSettings>();
    On<&CameraRigSystem::ResetShake>();
  }

  void SetUp(ComponentAddedEvent&, MapNode& map) {
    Ref<GameObject> pivot = GameObject::Create("Camera pivot");
    Ref<GameObject> object = GameObject::Find(BattleCamera::Name);
    if (!object) object = BattleCamera::Create();
    Transform &place = *pivot->GetTransform(), &view = *object->GetTransform();
    // Taken before any parent changes. The pivot gets this pose first and the camera becomes its
    // child afterwards, so both start in the same place and the camera has no offset to the pivot.
    const CameraPose start{view.Position(), view.Rotation()};
    PhysicsUtil::SetPositionSafe(place, start.Position);
    PhysicsUtil::SetRotationSafe(place, start.Rotation);
    // Below the map's object, the pivot and the camera under it are destroyed together with the
    // map.
    place.SetParent(map.Scene->GameObject->GetTransform());
    view.SetParent(place);

    IEntity& camera = CreateEntityOfTemplate<BattleCameraTemplate>();
    // A camera that the scene provides needs this component too, as `Create` gives it to a plain
    // one.
    Ref<EntityBehaviour> binding = object->GetComponent<EntityBehaviour>();
    // The object may still be bound to an earlier entity. That one goes first, so that the object
    // stands for one entity only.
    if (binding->Entity) binding->DeleteEntity();
    binding->AttachEntity(camera);

    camera.AddComponentOf<CameraPivotComponent>([&](auto& component) { component.Pivot = pivot; });
    camera.AddComponentOf<TransformComponent>([&](auto& component) { component.Transform = place; });
    // A shake driver that the object already has is used again, so there are not two of them.
    Ref<ShakeDriver> shake = ComponentUtil::GetOrAdd<ShakeDriver>(object);
    camera.AddComponentOf<CameraComponent>([&](auto& component) { component.Camera = object->GetComponent<Camera>(); });
    // The wanted pose equals the current one, so the camera has no way to go until another pose is
    // set.
    camera.AddComponentOf<CameraTargetPose>([&](auto& component) { component.Pose = start; });
    camera.AddComponentOf<AddedBehaviourComponent>([&](auto& component) { component.Behaviour = shake; });
  }
  /// Deletes the camera's entity with the map, because its object is destroyed as well.
  void TakeDown(ComponentRemovedEvent&, MapNode&, All<NodeList<RigNode>> cameras) {
    // The loop also covers a map that goes while no camera entity exists.
    for (RigNode& camera : cameras) DeleteEntityWithEvent(*camera.Entity);
  }

  void LinkSettings(ComponentAddedEvent&, LinksNode& camera) {
    // A link that is already there is kept, even if it differs from the primary settings.
    if (camera.Entity->HasComponentOf<CameraSettingsLinkComponent>()) return;
    camera.Entity->AddComponentOf<CameraSettingsLinkComponent>(
        [&](auto& link) { link.Value = camera.Settings->Primary; });
  }
  // Runs when a transition ends by losing its marker. It resets the transition's state, not the
  // shake driver, so the next transition does not start with old values.
  void ResetShake(ComponentRemovedEvent&, FlightNode& camera) { camera.State->Reset(); }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterTemplates", 500, RegisterCameraTemplate);
INSTALL("GameSceneSetup.RegisterSystems", 500, CameraRigSystem);

}  // namespace game
