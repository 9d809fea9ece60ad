/*
 * Instantiates the prefab of a slot under a parent, then hands the instance to the virtual
 * `Adopt`, which finds the source. `Play` and `Stop` use that source, so a slot has to be spawned
 * first.
 */
#include "audio/players/sound_slot.h"

#include "services/scene/scene_object_util.h"

namespace game {

REGISTER(SoundSlot);
REGISTER(PlayerSlot);

void SoundSlot::SpawnInto(const Ref<Transform>& parent) {
  Ref<GameObject> instance = Instantiate(Prefab);
  instance->GetTransform()->SetParent(parent);
  instance->GetTransform()->SetLocalPosition(Vector3::Zero);
  Adopt(*instance);
}
void SoundSlot::SpawnUnder(const Ref<Transform>& parent) {
  Ref<GameObject> instance = Instantiate(Prefab);
  SceneObjectUtil::AttachAndReset(instance->GetTransform(), parent);
  Adopt(*instance);
}
void SoundSlot::Adopt(GameObject& instance) { Source = instance.GetComponent<AudioSource>(); }

}  // namespace game
