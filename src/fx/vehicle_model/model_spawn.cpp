/*
 * Turns loaded assets into scene objects in two stages. A model source first yields a model with
 * its attachment, which is published on the entity as its scene object. That component, together
 * with a part prefab on the same entity, lets the second system look for the mount point and hang
 * a turret on it. Assets of the wrong kind are logged and leave the entity without the object.
 * Removing the scene object destroys the model unless its vehicle group asks to keep the parts.
 */
#include "battle/vehicle/body/combined_parts.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "fx/vehicle_model/materials/vehicle_paint.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"

namespace game {

REGISTER(ModelSourceComponent);
REGISTER(ModelPrefabComponent);
REGISTER(MountPointMarker);
REGISTER(ModelAttachmentSource);

// Gives null both for an empty asset pointer and for an asset of another type, so callers have one
// test for the two cases.
static Ref<GameObject> PrefabOf(const LoadedAssetComponent& source) {
  return dynamic_cast<GameObject*>(source.Asset.Pointer());
}

namespace {

/// Creates the models of entities, and the object that is attached to each model.
class ModelSpawnSystem : public EntityLookup {
 public:
  struct SourceNode : Node {
    Has<ModelSourceComponent> Source;
  };
  struct ModelNode : Node {
    Has<SceneObjectComponent> Model;
  };
  ModelSpawnSystem() {
    On<&ModelSpawnSystem::SpawnModel>();
    On<&ModelSpawnSystem::DestroyModel>();
  }

  void SpawnModel(ComponentAddedEvent&, SourceNode& node) {
    const Ref<GameObject> prefab = PrefabOf(*node.Source);
    if (!prefab || !prefab->GetComponent<ModelAttachmentSource>()) {  // the server can name anything
      return Logger->Warn(
          FormatText("Model of {1} not created: the asset {0} is not a model", node.Source->Key, *node.Entity));
    }
    Ref<GameObject> model = Object::Instantiate(prefab);
    Ref<GameObject> attachment = Object::Instantiate(model->GetComponent<ModelAttachmentSource>()->Attachment);
    Ref<Transform> place = attachment->GetTransform();
    // The parent is set before the local pose, so that zero and identity are measured from the
    // model and the attachment lands exactly on its origin.
    place->SetParent(model->GetTransform());
    place->SetLocalPosition(Vector3::Zero);
    place->SetLocalRotation(Quaternion::Identity);
    model->GetComponent<EntityBehaviour>()->AttachEntity(*node.Entity);
    // Publishing the model comes last: systems that wait for this component find the attachment in
    // place and the entity already bound.
    node.Entity->AddComponentOf<SceneObjectComponent>([&](auto& component) { component.GameObject = model; });
  }
  void DestroyModel(ComponentRemovedEvent&, ModelNode& node) {
    // One entity with the marker anywhere in the vehicle group is enough to leave the model in the
    // scene.
    const bool isKept = !GroupNodesOfType<VehicleGroupComponent, NodeWith<KeepPartsMarker>>(*node.Entity).empty();
    if (!isKept) Object::Destroy(node.Model->GameObject);
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, ModelSpawnSystem);

namespace {

/// Attaches a part to the mount point of a model.
class MountedPartSystem : public EntityLookup {
 public:
  // Both components are required, so the part is attached once the later of the two is there,
  // whichever that is.
  struct ModelNode : Node {
    Has<SceneObjectComponent> Model;
    Has<ModelPrefabComponent> Part;
  };
  MountedPartSystem() { On<&MountedPartSystem::AttachMountedPart>(); }

  void AttachMountedPart(ComponentAddedEvent&, ModelNode& node) {
    const Ref<GameObject> part = PrefabOf(*node.Part);
    // The turret marker may sit on any child, whereas the attachment source of a model must be on
    // its root object.
    if (!part || !part->GetComponentInChildren<TurretPartMarker>(true)) {  // the server can name anything
      return Logger->Warn(
          FormatText("Turret of {1} not created: the asset {0} is not a turret", node.Part->Key, *node.Entity));
    }
    if (const Ref<Transform> mount = FindMount(node)) SpawnOnMount(node, part, mount);
  }

 private:
  // Besides returning the mount, this records it on the entity. An empty result means that no part
  // is spawned.
  Ref<Transform> FindMount(ModelNode& node) {
    const auto mark = node.Model->GameObject->GetComponentInChildren<MountPointMarker>(true);
    if (!mark) {
      Logger->Warn(FormatText("The model of {0} has no mount point for a turret", *node.Entity));
      return {};
    }
    Ref<Transform> mount = mark->GetTransform();
    // A mount recorded earlier is replaced by a new component, not changed in place.
    node.Entity->RemoveComponentIfPresent<MountPointComponent>();
    node.Entity->AddComponentOf<MountPointComponent>([&](auto& component) { component.Mount = mount; });
    return mount;
  }
  static void SpawnOnMount(ModelNode& node, const Ref<GameObject>& prefab, const Ref<Transform>& mount) {
    Ref<GameObject> part = Object::Instantiate(prefab);
    part->GetTransform()->SetParent(mount);
    part->GetTransform()->SetLocalPosition(Vector3::Zero);
    node.Entity->RemoveComponentIfPresent<AttachedPartComponent>();
    node.Entity->AddComponentOf<AttachedPartComponent>(
        [&](auto& component) { component.Part = part->GetComponent<Behaviour>(); });
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, MountedPartSystem);

}  // namespace game
