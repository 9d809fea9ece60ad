#pragma once

#include "content/assets/optional_asset.h"

namespace game {

/// The entity's model in the scene: the visible hull of a vehicle, or the turret object of a weapon.
struct SceneObjectComponent : PlainComponent {
  Ref<platform::GameObject> GameObject;
  FIELDS(PlainComponent, GameObject)
};
struct ModelSourceComponent : LoadedPrefabComponent {};  // the prefab of the model
struct ModelPrefabComponent : LoadedPrefabComponent {};  // the prefab of the part that is mounted on the model

struct MountPointComponent : PlainComponent {
  Ref<Transform> Mount;
  FIELDS(PlainComponent, Mount)
};
/// The mounted part: the visible turret.
struct AttachedPartComponent : PlainComponent {
  Ref<Behaviour> Part;
  FIELDS(PlainComponent, Part)
};

/// The root of the objects that were created for an entity. It survives scene changes until it is destroyed.
struct SpawnedRootComponent : PlainComponent {
  Ref<GameObject> Root;
  FIELDS(PlainComponent, Root)

  SpawnedRootComponent() = default;
  explicit SpawnedRootComponent(Ref<GameObject> root);
};

// Components of the prefabs.

struct MountPointMarker : Behaviour {};
struct ModelAttachmentSource : Behaviour {
  Ref<GameObject> Attachment;  // created below the model
  FIELDS(Behaviour, Attachment)
};

}  // namespace game
