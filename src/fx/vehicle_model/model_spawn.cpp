#include "framework/needs/log.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "model/vehicle/model_objects.h"

namespace game {

REGISTER(ModelSourceComponent);
REGISTER(ModelPrefabComponent);
REGISTER(MountPointMarker);
REGISTER(ModelAttachmentSource);

/// None, with a line in the log, for an asset of another kind.
static Ref<GameObject> InstantiateModel(const LoadedAssetComponent& source, bool needsAttachment = false) {
  auto* prefab = dynamic_cast<GameObject*>(source.Asset.Pointer());
  if (prefab && (!needsAttachment || prefab->GetComponent<ModelAttachmentSource>()))
    return Object::Instantiate(Ref<GameObject>(prefab));
  Log::LoggerOf<LoadedAssetComponent>().Format(LogLevel::Warn, "{0} is no such model", source.Key);
  return nullptr;
}

namespace {

/// Makes the models of entities, with the object that belongs to each.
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
    Ref<GameObject> model = InstantiateModel(*node.Source, true);
    if (!model) return;
    Ref<GameObject> attachment = Object::Instantiate(model->GetComponent<ModelAttachmentSource>()->Attachment);
    Ref<Transform> place = attachment->GetTransform();
    place->SetParent(model->GetTransform());
    place->SetLocalPosition(Vector3::Zero);
    place->SetLocalRotation(Quaternion::Identity);
    model->GetComponent<EntityBehaviour>()->AttachEntity(*node.Entity);
    node.Entity->AddComponentOf<SceneObjectComponent>([&](auto& component) { component.GameObject = model; });
  }
  void DestroyModel(ComponentRemovedEvent&, ModelNode& node) { Object::Destroy(node.Model->GameObject); }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, ModelSpawnSystem);

namespace {

/// Hangs a part on the mount point of a model.
class MountedPartSystem : public EntityLookup {
 public:
  struct ModelNode : Node {
    Has<SceneObjectComponent> Model;
    Has<ModelPrefabComponent> Part;
  };
  MountedPartSystem() { On<&MountedPartSystem::AttachMountedPart>(); }

  void AttachMountedPart(ComponentAddedEvent&, ModelNode& node) { SpawnOnMount(node, FindMount(node)); }

 private:
  static Ref<Transform> FindMount(ModelNode& node) {
    const auto mark = node.Model->GameObject->GetComponentInChildren<MountPointMarker>(true);
    Ref<Transform> mount = (mark ? mark->GetGameObject() : node.Model->GameObject)->GetTransform();
    node.Entity->RemoveComponentIfPresent<MountPointComponent>();
    node.Entity->AddComponentOf<MountPointComponent>([&](auto& component) { component.Mount = mount; });
    return mount;
  }
  static void SpawnOnMount(ModelNode& node, const Ref<Transform>& mount) {
    Ref<GameObject> part = InstantiateModel(*node.Part);
    if (!part) return;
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
