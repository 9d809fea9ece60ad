/*
 * Creates the sound and object prefabs of a model at its place once its parts are shown, and
 * removes them when that ends. Both systems keep what they made in a component on the entity,
 * which also stops them from making it twice. Sounds fade out and their group destroys itself
 * later, while objects go at once. StaticMeshCopy is separate: it rebuilds a skinned model as a
 * plain mesh without shadows.
 */
#include "extras/fx/vehicle_model/persistent_model.h"

#include "battle/vehicle/body/combined_parts.h"
#include "framework/system.h"
#include "model/vehicle/model_objects.h"
#include "platform/graphics/material.h"
#include "platform/graphics/mesh_filter.h"
#include "platform/graphics/skinned_mesh_renderer.h"

namespace game {

REGISTER(PersistentSoundPrefab);
REGISTER(PersistentObjectPrefab);

void PersistentSoundGroup::PlayAll() {
  for (const Ref<AudioFader>& fader : Faders) fader->PlayWithFade();
}
void PersistentSoundGroup::StopAll() {
  // Awake switched this component off, so a group is not checked for children while it plays. From
  // here on Update runs, and destroys the group when its last child is gone.
  SetEnabled(true);
  for (const Ref<AudioFader>& fader : Faders) {
    if (fader) fader->FadeOutAndStop();
  }
}
void PersistentSoundGroup::DestroyIfEmpty() {
  if (GetTransform()->ChildCount() == 0) Object::Destroy(GetGameObject());
}

void StaticMeshCopy::CopyFrom(const Ref<GameObject>& source) {
  Ref<SkinnedMeshRenderer> skinned = source->GetComponent<SkinnedMeshRenderer>();
  Ref<Material> material = New<Material>(Shader);
  // The mesh itself is shared with the source. Without bones it shows its stored shape, not the
  // current pose of the source.
  GetGameObject()->AddComponent<MeshFilter>()->SetSharedMesh(skinned->SharedMesh);
  Ref<MeshRenderer> copy = GetGameObject()->AddComponent<MeshRenderer>();
  // The slots share one material: a source with three slots yields a list of three references to
  // it.
  copy->SetMaterials(std::vector(skinned->SharedMaterials().size(), material));
  copy->LightProbeUsage = copy->ReflectionProbeUsage = 0;
  copy->ShadowCastingMode = ShadowCasting::Off;
  copy->ReceiveShadows = false;
  Ref<Transform> parent = GetTransform()->Parent();
  // Only the direct parent is tested, so a StaticCopyParent higher up has no effect.
  if (parent && parent->GetComponent<StaticCopyParent>()) Object::Destroy(GetComponent<StaticCopyExtra>());
}
bool StaticMeshCopy::ClearCompanionFlag() {
  Ref<StaticCopyCompanion> companion = GetComponent<StaticCopyCompanion>();
  if (companion) companion->Flag = false;
  return static_cast<bool>(companion);
}

namespace {

struct ShownNode : Node {
  Has<SceneObjectComponent> Model;
  Has<PartsShownMarker> IsShown;

  /// Moves the object to the model's pose, and keeps its own size.
  void Place(const Ref<GameObject>& object) const {
    // The pose is copied once and the object does not become a child of the model, so it neither
    // follows the model nor is destroyed with it.
    Object::DontDestroyOnLoad(object);
    Ref<Transform> model = Model->GameObject->GetTransform();
    object->GetTransform()->SetPose(model->Position(), model->Rotation());
    object->GetTransform()->SetLocalScale(Vector3::One);
  }
};

/// Creates sounds at the position of a new model.
class PersistentSoundSystem : public EntityLookup {
 public:
  struct NewNode : ShownNode {
    Has<PersistentSoundPrefab> Source;
    Lacks<PersistentSoundComponent> IsSilent;
  };
  struct SoundNode : Node {
    Has<PersistentSoundComponent> Sound;
    Has<PartsShownMarker> IsShown;
  };
  PersistentSoundSystem() {
    On<&PersistentSoundSystem::StartSound>();
    On<&PersistentSoundSystem::StopSound>();
  }
  void StartSound(ComponentAddedEvent&, NewNode& node) {
    Ref<PersistentSoundGroup> group = Object::Instantiate(node.Source->Prefab);
    node.Place(group->GetGameObject());
    node.Entity->AddComponentOf<PersistentSoundComponent>([&](auto& sound) { sound.Group = group; });
    group->PlayAll();
  }
  void StopSound(ComponentRemovedEvent&, SoundNode& node) {
    if (node.Sound->Group) node.Sound->Group->StopAll();
    // This handler also runs when the sound component itself was removed, so the component may be
    // missing here.
    node.Entity->RemoveComponentIfPresent<PersistentSoundComponent>();
  }
};

/// Creates objects at the position of a new model.
class PersistentObjectSystem : public EntityLookup {
 public:
  struct NewNode : ShownNode {
    Has<PersistentObjectPrefab> Source;
    Lacks<PersistentObjectComponent> IsEmpty;
  };
  struct ObjectNode : Node {
    Has<PersistentObjectComponent> Kept;
    Has<PartsShownMarker> IsShown;
  };
  PersistentObjectSystem() {
    On<&PersistentObjectSystem::SpawnObject>();
    On<&PersistentObjectSystem::DestroyObject>();
  }
  void SpawnObject(ComponentAddedEvent&, NewNode& node) {
    Ref<GameObject> object = Object::Instantiate(node.Source->Prefab);
    node.Place(object);
    node.Entity->AddComponentOf<PersistentObjectComponent>([&](auto& kept) { kept.Object = object; });
  }
  void DestroyObject(ComponentRemovedEvent&, ObjectNode& node) {
    Object::Destroy(node.Kept->Object);
    node.Entity->RemoveComponentIfPresent<PersistentObjectComponent>();
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, PersistentSoundSystem);
INSTALL("EffectsInstaller.Install", 500, PersistentObjectSystem);

}  // namespace game
