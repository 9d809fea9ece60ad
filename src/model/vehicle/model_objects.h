#pragma once

#include "content/assets/optional_asset.h"

namespace game {

/// The entity's model in the scene: the visible hull of a vehicle, the turret object of a weapon.
struct SceneObjectComponent : PlainComponent {
  Ref<platform::GameObject> GameObject;
  FIELDS(PlainComponent, GameObject)
};
struct ModelSourceComponent : LoadedPrefabComponent {};  // its prefab
struct ModelPrefabComponent : LoadedPrefabComponent {};  // of the part that is mounted on it

struct MountPointComponent : PlainComponent {
  Ref<Transform> Mount;
  FIELDS(PlainComponent, Mount)
};
/// The part on the mount: the visible turret.
struct AttachedPartComponent : PlainComponent {
  Ref<Behaviour> Part;
  FIELDS(PlainComponent, Part)
};

// On the prefabs.

struct MountPointMarker : Behaviour {};
struct ModelAttachmentSource : Behaviour {
  Ref<GameObject> Attachment;  // made below the model
  FIELDS(Behaviour, Attachment)
};

}  // namespace game
